import { format } from 'date-fns';
import type { FormControlConfig } from '../../../components/custom-form-item/form-control-config';

/** What is asked about a tool. Created with the page, whose day the last service can't be after. */
export const toolFields = (): Record<'toolDetails' | 'maintenance', FormControlConfig[]> => ({
  toolDetails: [
    {
      label: 'Mfr Code',
      formControlName: 'mfrCode',
      inputType: 'text',
      validators: [{ required: true }, { maxLength: 5 }],
    },
    {
      label: 'Catalog #',
      formControlName: 'catalogNumber',
      inputType: 'text',
      validators: [{ required: true }, { maxLength: 60 }],
    },
    {
      label: 'Asset #',
      formControlName: 'assetNumber',
      inputType: 'text',
      validators: [{ required: true }, { maxLength: 100 }, { noSpaces: true }],
    },
    { label: 'Bin Location', formControlName: 'binLocation', inputType: 'text', validators: [{ maxLength: 30 }] },
    {
      label: 'Description',
      formControlName: 'description',
      inputType: 'textarea',
      placeholder: 'Enter a short description of the tool.',
      validators: [{ maxLength: 100 }],
    },
    { label: 'Status', formControlName: 'status', inputType: 'toggle', toggleLabels: ['Active', 'Inactive'] },
  ],
  maintenance: [
    {
      label: 'Description',
      formControlName: 'maintDescription',
      inputType: 'textarea',
      placeholder: 'Enter a description of the maintenance.',
    },
    {
      label: 'Due Date',
      formControlName: 'dueDate',
      inputType: 'date',
      futureYears: true,
      validators: [{ dateInFuture: true }],
    },
    {
      label: 'Last Serviced',
      formControlName: 'lastServiced',
      inputType: 'date',
      validators: [{ maxDate: format(new Date(), 'yyyy-MM-dd') }],
    },
    { label: 'Email Reminder', formControlName: 'emailReminder', inputType: 'checkbox' },
  ],
});
