import { inject } from '@angular/core';
import { Validators } from '@angular/forms';
import type { AbstractControl, FormGroup } from '@angular/forms';
import { notBlank, notPast, withText } from '../../components/checked-form/checks';
import type { UserProfile } from '../../models/user-profile';
import { Messages } from '../../services/messages';
import { GeneralDataService } from '../../services/organisation/general-data.service';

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

const jobIfRelated = withText(
  ({ value, parent }) => (parent?.get('isRelatedToJob')?.value && !value ? { job: true } : null),
  'Please select a job.',
);

/** For requests whose answers the organisation does not check itself. */
export function checkAnswers({ controls }: FormGroup): void {
  controls['email'].addValidators(withText(Validators.email, INVALID_EMAIL));
  controls['orderRequiredByDate'].addValidators(notPast);
  controls['quoteExpectedDate'].addValidators(notPast);
  controls['jobName'].addValidators(jobIfRelated);
}

/** Gives the way to fill in what is known of the user, who sees that it loads. */
export function injectProfileFiller(): (form: FormGroup) => Promise<void> {
  const generalData = inject(GeneralDataService);
  const messages = inject(Messages);
  return async (form) => {
    const profile = await messages
      .whileLoading('Loading profile data…', () => generalData.getMyProfileData())
      .catch(() => undefined);
    if (profile) fillInProfile(form, profile);
  };
}

/** Fills only the fields that are still empty: the user may already be typing. */
export function fillInProfile({ controls }: FormGroup, profile: UserProfile): void {
  const fill = (control: AbstractControl<string>, value: string | undefined) =>
    control.value || control.setValue(value ?? '');
  fill(controls['name'], [profile.firstName, profile.lastName].filter(Boolean).join(' '));
  fill(controls['phone'], profile.phoneNumber);
  fill(controls['fax'], profile.fax);
  fill(controls['email'], profile.email);
}
