/** To whom a confirmation went; nothing without recipients. */
export function confirmationSentence(recipients: string | undefined): string | undefined {
  const emails = (recipients ?? '').split(/[,;]+/).filter(Boolean);
  if (!emails.length) return undefined;
  const phrase = emails.map((email, at) => (at && at === emails.length - 1 ? `and ${email}` : email)).join(', ');
  return `An email confirmation has been sent to ${phrase}.`;
}
