/** The addresses typed, without blanks; where only a blank or a new line parts two of them, a comma does. */
export function compactRecipients(text: string): string {
  return text
    .trim()
    .replace(/\s*([,;])\s*/g, '$1')
    .replace(/\s+/g, ',');
}

/** To whom a confirmation went; nothing without recipients. */
export function confirmationSentence(recipients: string | undefined): string | undefined {
  const emails = (recipients ?? '').split(/[,;]+/).filter(Boolean);
  if (!emails.length) return undefined;
  const phrase = emails.map((email, at) => (at && at === emails.length - 1 ? `and ${email}` : email)).join(', ');
  return `An email confirmation has been sent to ${phrase}.`;
}
