/** The day of a date text as it was sent, in whatever zone the device is: "2024-05-31" is "05/31/2024". */
export function dayText(date: string | null | undefined): string {
  const [, year, month, day] = /^(\d{4})-(\d\d)-(\d\d)/.exec(date ?? '') ?? [];
  return year ? `${month}/${day}/${year}` : (date ?? '');
}
