import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonContent, IonFooter } from '@ionic/angular';
import { PageButtonComponent } from '../page-button/page-button.component';
import { FooterTotalComponent } from './footer-total.component';

/**
 * A page that leads to an order, below its header: its content and the way on. On a wide screen what is marked
 * `summary` and the way on stand beside the content; else the way on stays in reach of the thumb. What is marked
 * `above` stands over both.
 */
@Component({
  selector: 'order-step',
  imports: [FooterTotalComponent, IonContent, IonFooter, PageButtonComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-content class="wide">
      @if (ready()) {
        <ng-content select="[above]" />
        <div class="columns">
          <div class="content"><ng-content /></div>
          <aside>
            <ng-content select="[summary]" />
            @if (action()) {
              <page-button class="beside" [label]="action()" [disabled]="disabled()" (buttonClick)="next.emit()" />
            }
          </aside>
        </div>
      }
    </ion-content>
    @if (ready() && action()) {
      <ion-footer class="below">
        @if (total() !== undefined) {
          <footer-total [total]="total()" />
        }
        <page-button [label]="action()" [disabled]="disabled()" (buttonClick)="next.emit()" />
      </ion-footer>
    }
  `,
  styleUrl: './order-step.component.scss',
})
export class OrderStepComponent {
  /** Empty where there is no way on. */
  readonly action = input.required<string>();
  /** What the action will cost, to be seen beside it. */
  readonly total = input<number>();
  /** The step stays empty until its data has loaded. */
  readonly ready = input(true);
  readonly disabled = input(false);
  readonly next = output<void>();
}
