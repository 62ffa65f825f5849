import { Component, provideZonelessChangeDetection, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { IonNav } from '@ionic/angular';
import { StackFrame } from '../../services/navigation/page-stack';
import { wholeList } from '../long-list/paged-list';
import { SearchPickerComponent } from './search-picker.component';

@Component({
  imports: [SearchPickerComponent],
  template: `
    <search-picker headerText="Follow Jobs" things="Jobs" [list]="list" [textsOf]="textsOf" [(ticked)]="followed" />
  `,
})
class Host {
  readonly list = wholeList(() => ['Depot', 'Mill Race', 'Yard']);
  readonly textsOf = (job: string) => [job];
  readonly followed = signal<ReadonlySet<string>>(new Set(['Yard']));
}

it('keeps what is ticked while a search hides it', async () => {
  TestBed.configureTestingModule({
    providers: [
      provideZonelessChangeDetection(),
      ...[IonNav, StackFrame].map((provide) => ({ provide, useValue: {} })),
    ],
  });
  const fixture = TestBed.createComponent(Host);
  const element: HTMLElement = fixture.nativeElement;
  await fixture.componentInstance.list.start();
  const rows = async () => {
    await fixture.whenStable();
    return [...element.querySelectorAll<HTMLLabelElement>('.choice')];
  };
  const [, mill, yard] = await rows();
  expect((yard.control as HTMLInputElement).checked).toBe(true);
  mill.click();
  const search = element.querySelector<HTMLInputElement>('[aria-label="Search jobs"]')!;
  search.value = 'dep';
  search.dispatchEvent(new Event('input'));
  const found = await rows();
  expect(found.map(({ textContent }) => textContent)).toEqual(['Depot']);
  found[0].click();
  expect([...fixture.componentInstance.followed()].sort()).toEqual(['Depot', 'Mill Race', 'Yard']);
});
