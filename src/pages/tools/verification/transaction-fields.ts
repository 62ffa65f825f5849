import { fromToday, untilToday } from '../../../components/custom-form-item/form-util';
import type { FormControlConfig } from '../../../components/custom-form-item/form-control-config';
import { isCheckout } from '../../stock-work/tool-records';
import type { ToolTransactionType } from '../../stock-work/work-records';

/** What a transaction says of each of its tools. */
type ToolDay = 'estimatedReturnDate' | 'lastServiceDate' | 'maintenanceDueDate';
export interface ToolDayField extends FormControlConfig {
  day: ToolDay;
}

/** The days that are asked for the tool at this place of the list. */
export function dayFields(type: ToolTransactionType, at: number): ToolDayField[] {
  const field = (label: string, day: ToolDay, isPast = false): ToolDayField => ({
    label,
    day,
    inputType: 'date',
    futureYears: !isPast,
    formControlName: `${day}-${at}`,
    validators: [{ required: true }, isPast ? untilToday : fromToday],
  });
  if (isCheckout(type)) return [field('Estimated Return Date', 'estimatedReturnDate')];
  if (type === 'tool-checkin') return [];
  return [field('Last Service Date', 'lastServiceDate', true), field('Maintenance Due Date', 'maintenanceDueDate')];
}
