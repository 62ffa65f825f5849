import { TestBed } from '@angular/core/testing';
import { IonNav } from '@ionic/angular';
import { EventBus } from '../../../services/events';
import { StackFrame } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { BuilderConfirmationComponent } from './builder-confirmation.component';
import { PbOrderConfirmationPage } from './pb-order-confirmation.page';

it('leads to the order once the builder, and the page with it, has closed', async () => {
  const publish = vi.fn();
  const dismiss = async () => page.destroy();
  TestBed.configureTestingModule({
    providers: [
      { provide: EventBus, useValue: { publish } },
      { provide: GeneralDataService, useValue: { getUser: () => ({}) } },
      { provide: IonNav, useValue: {} },
      { provide: StackFrame, useValue: { dismiss } },
    ],
  });
  const template = '<button (click)="viewDetails()"></button>';
  TestBed.overrideComponent(BuilderConfirmationComponent, { set: { template, imports: [] } });
  const page = TestBed.createComponent(PbOrderConfirmationPage);
  page.componentRef.setInput('webOrder', { Id: 'order' });
  await page.whenStable();
  page.nativeElement.querySelector('button').click();
  await vi.waitFor(() => expect(publish).toHaveBeenLastCalledWith('webOrder:view:details', 'order'));
});
