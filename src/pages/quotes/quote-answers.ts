import { notBlank, withText } from '../../components/checked-form/problems';
import { PAST_DAY, isPast } from '../../components/not-before-today-validator';
import type { UserProfile } from '../../models/user-profile';
import type { AbstractControl, FormGroup } from '@angular/forms';

export const INVALID_EMAIL = 'Please enter a valid email address.';

/** The controls that `<quote-answers>` shows, for a `nonNullable` form. */
export const quoteAnswers = {
  name: ['', withText(notBlank, 'Please enter a name.')],
  phone: ['', withText(notBlank, 'Please enter a phone number.')],
  email: ['', withText(notBlank, INVALID_EMAIL)],
  fax: '',
  additionalEmails: '',
  isRelatedToJob: false,
  jobName: '',
  orderRequiredByDate: ['', withText(notBlank, 'Please enter a required by date.')],
  quoteExpectedDate: ['', withText(notBlank, 'Please enter a expected by date.')],
};

export const notPast = withText(({ value }) => (value && isPast(value) ? { past: true } : null), PAST_DAY);
export const jobIfRelated = withText(
  ({ value, parent }) => (parent?.get('isRelatedToJob')?.value && !value ? { job: true } : null),
  'Please select a job.',
);

/** Fills only the fields that are still empty: the user may already be typing. */
export function fillInProfile({ controls }: FormGroup, profile: UserProfile): void {
  const fill = (control: AbstractControl<string>, value: string | undefined) =>
    control.value || control.setValue(value ?? '');
  fill(controls['name'], [profile.firstName, profile.lastName].filter(Boolean).join(' '));
  fill(controls['phone'], profile.phoneNumber);
  fill(controls['fax'], profile.fax);
  fill(controls['email'], profile.email);
}
