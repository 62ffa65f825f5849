import { format } from 'date-fns';
import type { FormControlConfig } from '../../../components/custom-form-item/form-control-config';
import { isCheckout } from '../../stock-work/tool-records';
import type { ToolTransactionType } from '../../stock-work/work-records';

/** What a transaction says of each of its tools. */
type ToolDay = 'estimatedReturnDate' | 'lastServiceDate' | 'maintenanceDueDate';
export interface ToolDayField extends FormControlConfig {
  day: ToolDay;
}

const notesHints: Partial<Record<ToolTransactionType, string>> = {
  'tool-checkout': 'Enter any notes about this checkout.',
  'maintenance-checkout': 'Enter a description of the maintenance that will be performed.',
};

/** The days that are asked for the tool at this place of the list. */
export function dayFields(type: ToolTransactionType, at: number): ToolDayField[] {
  const today = format(new Date(), 'yyyy-MM-dd');
  const field = (label: string, day: ToolDay, isPast = false): ToolDayField => ({
    ...{ label, day, inputType: 'date', futureYears: !isPast, formControlName: `${day}-${at}` },
    validators: [{ required: true }, isPast ? { maxDate: today } : { minDate: today }],
  });
  if (isCheckout(type)) return [field('Estimated Return Date', 'estimatedReturnDate')];
  if (type === 'tool-checkin') return [];
  return [field('Last Service Date', 'lastServiceDate', true), field('Maintenance Due Date', 'maintenanceDueDate')];
}

/** What is asked about the transaction as a whole. */
export function detailFields(type: ToolTransactionType): FormControlConfig[] {
  const code = (label: string, formControlName: string): FormControlConfig => ({
    ...{ label, formControlName, inputType: 'inputScan', validators: [{ maxLength: 50 }] },
  });
  const notes: FormControlConfig = {
    label: isCheckout(type) ? 'Notes' : 'Optional Notes',
    formControlName: 'notes',
    inputType: 'textarea',
    placeholder: notesHints[type] ?? "Enter any notes that you'd like to add.",
    validators: [{ maxLength: 500 }],
  };
  return type.startsWith('tool') ? [code('Job #', 'jobNumber'), code('Employee', 'employeeNumber'), notes] : [notes];
}
