const roles: Record<string, string> = {
  'Partner Community User - Standard': 'Administrator',
  'Partner Community User - Light': 'Standard',
  'Partner Community User - Limited': 'Limited',
};

export function roleOf(profileName: string | undefined): string {
  return roles[profileName ?? ''] ?? '';
}

/** Without the "w-" and the customer's number that the organisation puts before names: w-1234.jsmith is jsmith. */
export function usernameForDisplay(username = ''): string {
  return username.replace(/^w-\d*[^\p{L}\d]?/u, '');
}

/** What is wrong with a new password, as far as the app can tell. */
export function passwordProblem(newPassword: string, confirmation: string): string | undefined {
  if (!newPassword.trim() && !confirmation.trim()) return 'Please enter a password';
  return newPassword === confirmation ? undefined : 'Passwords do not match';
}
