/*
 * Checks which contact fields switching a notification case changes, and which jobs and accounts
 * are sent when follows are saved. The second test runs with a fake backend client, whose queued
 * query replies must come in the order of the two update calls.
 */
import { TestBed } from '@angular/core/testing';
import { BackendClient } from '../../services/organisation/backend-client';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { FollowRequests } from './follow-requests';
import { subjects, switchCase } from './notification-cases';

it.each([
  [
    'All Quote Notifications',
    true,
    { Sms_Quote_All__c: true, Receive_Quote_Request_Sms__c: true, Receive_Quote_Confirmation_Sms__c: true },
  ],
  ['Quote Approval', true, { Receive_Quote_Confirmation_Sms__c: true }],
  ['Quote Approval', false, { Receive_Quote_Confirmation_Sms__c: false, Sms_Quote_All__c: false }],
])('switching "%s" to %s changes %j', (label, on, changes) => {
  // Quotes are the third subject; reordering the subjects would break this index.
  const quotes = subjects[2];
  expect(
    switchCase(
      quotes,
      quotes.find((each) => each.label === label)!,
      'sms',
      on,
    ),
  ).toEqual(changes);
});

it('sends only what differs from what the organisation holds', async () => {
  const apex = vi.fn();
  const queryAll = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: BackendClient, useValue: { apex, queryAll } },
      { provide: GeneralDataService, useValue: { getContact: () => ({ Id: 'me' }) } },
    ],
  });
  const follows = TestBed.inject(FollowRequests);
  const [kept, added, ended, ignored] = ['kept', 'added', 'ended', 'ignored'].map((Id) => ({ Id }));
  const things = [kept, added, ended, ignored];
  const wanted = new Set([kept, added]);
  // The follow f3 belongs to a job outside the given things, so it must not be ended although it
  // isn't wanted.
  const held = [
    { Id: 'f1', Job__c: 'kept' },
    { Id: 'f2', Job__c: 'ended' },
    { Id: 'f3', Job__c: 'of another customer' },
  ];
  queryAll.mockResolvedValueOnce(held);
  await follows.updateFollowedJobs(things, wanted);
  // Accounts work the other way round: these records name the ones not followed. "ended" isn't
  // among them, so it counts as followed and has to be excluded now.
  const excluded = ['added', 'ignored', 'of another customer'].map((Account__c) => ({ Id: 'x', Account__c }));
  queryAll.mockResolvedValueOnce(excluded);
  await follows.updateFollowedAccounts(things, wanted);
  expect(apex.mock.calls.map(([, , body]) => body)).toEqual([
    { contactId: 'me', jobIdsForFollow: ['added'], contactJobIdsForUnfollow: ['f2'] },
    { contactId: 'me', accountIdsForUnfollow: ['ended'], accountIdsForFollow: ['added'] },
  ]);
});
