import { format, isValid, parseISO } from 'date-fns';

/** Nothing for a text that says no date, or says it in another form. A day without a time is that day here. */
export function readDate(text: string | null | undefined): Date | undefined {
  const date = parseISO(text ?? '');
  return isValid(date) ? date : undefined;
}

/** This day where the device is. Ask anew each time: forms stay open overnight. */
export function today(): string {
  return format(new Date(), 'yyyy-MM-dd');
}

/** The day of a date text as it was sent, in whatever zone the device is: "2024-05-31" is "05/31/2024". */
export function dayText(date: string | null | undefined): string {
  const [, year, month, day] = /^(\d{4})-(\d\d)-(\d\d)/.exec(date ?? '') ?? [];
  return year ? `${month}/${day}/${year}` : (date ?? '');
}

/** A day such as 2024-05-31, as fields and filters hold it, in the form in which requests send it: 05/31/2024. */
export function requestDay(day: string | null | undefined): string | null {
  return day ? format(parseISO(day), 'MM/dd/yyyy') : null;
}
