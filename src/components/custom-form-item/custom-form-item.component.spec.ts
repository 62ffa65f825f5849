import { provideZonelessChangeDetection } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup } from '@angular/forms';
import { addDays, formatISO } from 'date-fns';
import { Messages } from '../../services/messages';
import { Modals } from '../../services/navigation/modals';
import { problemOf } from '../checked-form/problems';
import { CustomFormItemComponent } from './custom-form-item.component';
import type { FormControlConfig, ValidatorEntry } from './form-control-config';
import { FormUtil } from './form-util';

const config = (changes: Partial<FormControlConfig> = {}): FormControlConfig => ({
  label: 'Code',
  formControlName: 'code',
  inputType: 'text',
  ...changes,
});
const day = (offset: number) => formatISO(addDays(new Date(), offset), { representation: 'date' });
const now = new Date().toISOString();

describe('validators', () => {
  const required: ValidatorEntry = { required: true };
  const notWhitespaceOnly: ValidatorEntry = { notWhitespaceOnly: true };

  it.each<[ValidatorEntry[], unknown, string[], string?]>([
    [[required], null, ['required'], 'Code is required.'],
    [[required], false, ['required']],
    [[required], true, []],
    [[required, { minLength: 3 }], '', ['required', 'minLength'], 'Code is required.'],
    [[{ minLength: 3 }, required], '', ['minLength', 'required'], 'Code must be at least 3 characters long.'],
    [[{ minLength: 3 }, required, notWhitespaceOnly, { maxLength: 5 }], ' ', ['required']],
    [[required, notWhitespaceOnly, { minLength: 1 }], ' ', ['required', 'minLength']],
    [[notWhitespaceOnly], '   ', ['notWhitespaceOnly'], 'Code is required.'],
    [[notWhitespaceOnly, { minLength: 1 }], null, []],
    [[{ maxLength: 5 }], ' 12345 ', []],
    [[{ maxLength: 1 }], '12', ['maxLength'], 'Code cannot exceed 1 character.'],
    [[{ noSpaces: true }], 'a b', ['noSpaces'], 'Code cannot contain spaces.'],
    [[{ noSpaces: true }], 'a\tb', []],
    [
      [{ invalidCharacters: ['/', '"'] }],
      'a/b',
      ['invalidCharacters'],
      'The following characters are not allowed: /, "',
    ],
    [[{ minValue: 2 }, { maxValue: 4 }], '2', []],
    [[{ minValue: 2 }, { maxValue: 4 }], '', ['minValue'], 'Code must be greater than 2.'],
    [[{ minValue: 2 }, { maxValue: 4 }], 'x', []],
    [[{ maxValue: 4 }], 5, ['maxValue'], 'Code must be less than 4.'],
    [[{ minDate: now }, { maxDate: now }], day(0), []],
    [[{ minDate: '2026-03-05' }], '2026-03-04', ['minDate'], 'Code must be on or after 3/05/2026.'],
    [[{ maxDate: '2026-03-05' }], '2026-03-06', ['maxDate'], 'Code must be on or before 3/05/2026.'],
    [[{ dateInFuture: true }], day(0), ['dateInFuture'], "Code must be after today's date."],
    [[{ dateInFuture: true }, { dateInPast: true }], day(1), ['dateInPast'], "Code must be before today's date."],
    [[{ dateInFuture: true }, { dateInPast: true }], '', []],
  ])('%j on %j: %j', (validators, value, errors, message) => {
    const control = new FormControl(value);
    const record = config({ validators });
    expect(Object.keys(FormUtil.getFormControlErrors(control, record))).toEqual(errors);
    FormUtil.applyErrors(control, record);
    if (message) expect(FormUtil.getErrorMessage(control, record)).toBe(message);
  });

  it('check a whole form, whose values are read trimmed', () => {
    const form = new FormGroup({ code: new FormControl<string | null>(null), other: new FormControl(' x ') });
    const configs = {
      one: [config({ validators: [required, { minValue: 1 }] })],
      two: [config({ formControlName: 'other' })],
    };
    expect(FormUtil.setFormControlErrors(form, configs)).toBe(1);
    expect([form.valid, form.controls.code.dirty]).toEqual([false, true]);
    form.setValue({ code: ' 7 ', other: ' x ' });
    expect([FormUtil.setFormControlErrors(form, configs), form.valid]).toEqual([0, true]);
    expect(FormUtil.getRawFormDataTrimmed(form)).toEqual({ code: '7', other: 'x' });
    expect(['other', 'none'].map((name) => FormUtil.getFormControlValTrim(form, name))).toEqual(['x', null]);
  });
});

describe('a form item', () => {
  async function show(changes: Partial<FormControlConfig>, scanned?: string) {
    const alert = vi.fn();
    TestBed.configureTestingModule({
      providers: [
        provideZonelessChangeDetection(),
        { provide: Modals, useValue: { open: async () => scanned } },
        { provide: Messages, useValue: { alert } },
      ],
    });
    const fixture = TestBed.createComponent(CustomFormItemComponent);
    const control = new FormControl<unknown>(null);
    const record: Record<string, unknown> = {};
    const inputs = { formControlConfig: config(changes), form: new FormGroup({ code: control }) };
    for (const [name, value] of Object.entries({ ...inputs, boundObject: record, boundField: 'due' }))
      fixture.componentRef.setInput(name, value);
    await fixture.whenStable();
    const element: HTMLElement = fixture.nativeElement;
    return {
      control,
      record,
      alert,
      element,
      field: element.querySelector('input')!,
      error: () => element.querySelector('.form-error')?.textContent,
      settle: () => fixture.whenStable(),
      scan: async () => {
        element.querySelector<HTMLElement>('[aria-label="Scan Code"]')!.click();
        await fixture.whenStable();
      },
    };
  }

  it('shows an error only once the user has changed the field, and copies every value', async () => {
    const { control, record, field, error, settle } = await show({ validators: [{ maxLength: 2 }] });
    control.setValue('123');
    await settle();
    expect([error(), record['due']]).toEqual([undefined, '123']);
    field.value = '1234';
    field.dispatchEvent(new Event('input'));
    await settle();
    expect([error(), record['due']]).toEqual(['Code cannot exceed 2 characters.', '1234']);
    control.setValue('');
    await settle();
    expect([error(), record['due']]).toEqual([undefined, '']);
  });

  it('has its checks also for a field in a template, where they speak while the user types', () => {
    const control = new FormControl('', FormUtil.check('Code', { required: true }, { maxLength: 2 }));
    const typed = (text: string) => {
      control.setValue(text);
      return problemOf(control);
    };
    expect(typed('123')).toBeUndefined();
    control.markAsDirty();
    expect(['123', ' 12 ', ' '].map(typed)).toEqual([
      'Code cannot exceed 2 characters.',
      undefined,
      'Code is required.',
    ]);
  });

  it('submits nothing at the Enter with which a hand scanner ends a code', async () => {
    const { field } = await show({});
    expect(field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true }))).toBe(
      false,
    );
  });

  it('keeps digits only', async () => {
    const { control, field } = await show({ inputType: 'numberInput' });
    for (const text of ['12', '12a', '-12']) {
      field.value = text;
      field.dispatchEvent(new Event('input'));
    }
    expect([field.value, control.value]).toEqual(['12', '12']);
  });

  it.each([
    [null, '', 'Any'],
    ['', undefined, 'Select'],
    [7, '', 'Bin A'],
  ])('holding %j, with a choice of %j, shows "%s"', async (held, empty, shown) => {
    const any = empty === undefined ? [] : [{ label: 'Any', value: empty }];
    const selectOptions = [...any, { label: 'Bin A', value: 7 }];
    const { control, element, settle } = await show({ inputType: 'select', placeholder: 'Select', selectOptions });
    control.setValue(held);
    await settle();
    expect(element.querySelector('select')!.selectedOptions[0]?.text).toBe(shown);
  });

  const selectOptions = [{ label: 'Bin A', value: 7 }];
  it.each<[FormControlConfig['inputType'], string | undefined, unknown, number]>([
    ['inputScan', ' X1 ', 'X1', 0],
    ['inputScan', '  ', null, 0],
    ['inputScan', undefined, null, 0],
    ['selectScan', ' Bin A ', 7, 0],
    ['selectScan', 'bin a', null, 1],
  ])('%s of %j gives %j', async (inputType, scanned, value, alerts) => {
    const { control, alert, scan } = await show({ inputType, selectOptions }, scanned);
    await scan();
    expect([control.value, alert.mock.calls.length]).toEqual([value, alerts]);
  });
});
