import type { FormControlConfig } from '../../../components/custom-form-item/form-control-config';
import { StringUtil } from '../../../models/string-util';
import type { VmiAccount, VmiCustomField } from '../../../models/vmi-account';

const required: FormControlConfig['validators'] = [{ required: true }];

const standardFields: FormControlConfig[] = [
  { label: 'Save Settings', formControlName: 'saveSettings', inputType: 'toggle', toggleLabels: ['Yes', 'No'] },
  { label: 'Job #', formControlName: 'jobNumber', inputType: 'inputScan', validators: required },
  { label: 'PO #', formControlName: 'poNumber', inputType: 'inputScan', validators: required },
  { label: 'Employee', formControlName: 'employeeNumber', inputType: 'inputScan', validators: required },
  { label: 'Notes', formControlName: 'notes', inputType: 'text' },
];

const place = ({ displayOrder }: VmiCustomField) => Number(String(displayOrder ?? '').replace(/\D/g, ''));
/** Two fields may have the same name, or that of a standard one. */
const controlName = (field: VmiCustomField, position: number) => `${position}-${field.name}`;
const fieldsOf = (account?: VmiAccount) => account?.CustomFields?.CustomFields ?? [];

/** What every order asks for, and then what the account asks for besides, in its order. */
export function accountFields(account?: VmiAccount): FormControlConfig[] {
  const own = fieldsOf(account).map((field, position) => ({ field, formControlName: controlName(field, position) }));
  return [
    ...standardFields,
    ...own
      .sort((a, b) => place(a.field) - place(b.field))
      .map(({ field: { name: label, type, values, required: isRequired }, formControlName }): FormControlConfig => {
        const validators = isRequired ? required : [];
        if (type !== 'Pick List') return { label, formControlName, validators, inputType: 'inputScan' };
        const selectOptions = (values ?? []).map((value) => ({ label: value, value }));
        return { label, formControlName, validators, inputType: 'selectScan', selectOptions };
      }),
  ];
}

/** The values of the account's own fields, by the names of their controls. A choice that is gone is none. */
export function enteredFields(account: VmiAccount | undefined, values: Record<string, string> = {}) {
  const valueOf = ({ name, type, values: choices }: VmiCustomField) => {
    const [, value] = Object.entries(values).find(([key]) => StringUtil.lowercaseEqualsTrim(key, name)) ?? [];
    return type !== 'Pick List' || choices?.includes(value ?? '') ? value : undefined;
  };
  return Object.fromEntries(fieldsOf(account).map((field, position) => [controlName(field, position), valueOf(field)]));
}

/** The other way round, by the names of the fields: an empty one says that the account asks for it. */
export function customFields(account: VmiAccount | undefined, entered: Record<string, unknown>) {
  const values = fieldsOf(account).map((field, position) => [field.name, entered[controlName(field, position)]]);
  const empty = values.map(([name]) => [name, '']);
  // Of two fields with the same name, the filled one counts.
  return Object.fromEntries([...empty, ...values.filter(([, value]) => StringUtil.isNotBlank(value))]) as Record<
    string,
    string
  >;
}
