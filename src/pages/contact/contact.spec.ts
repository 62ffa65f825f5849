/*
 * Tests the choice of opening hours by weekday, the cleaning of phone numbers before dialling, and
 * the search for an address. The last two replace `window.open` and `fetch`, so nothing is really
 * dialled or requested.
 */
import { TestBed } from '@angular/core/testing';
import { GoogleMapsService } from '../../services/device/google-maps.service';
import { PhoneUtil } from '../../services/device/phone-util';
import { Settings } from '../../services/settings';
import { ProfitCenterContact } from './profit-center-contact';

// 2024-06-14 is a Friday, so the rows run from a weekday through the weekend to the next weekday.
it.each([
  ['2024-06-14', 'week'],
  ['2024-06-15', 'saturday'],
  ['2024-06-16', 'sunday'],
  ['2024-06-17', 'week'],
])('on %s the branch has the hours of a %s', (day, hours) => {
  const branch = new ProfitCenterContact({
    Business_Hours_Monday_Friday__c: 'week',
    Business_Hours_Saturday__c: 'saturday',
    Business_Hours_Sunday__c: 'sunday',
  });
  // A date and time without a zone is read as local time, so the weekday holds wherever the test
  // runs. At 23:30, zones west of UTC already have the next day in UTC, which would expose a
  // mix-up.
  expect(branch.hoursOn(new Date(`${day}T23:30`))).toBe(hours);
});

it('dials letters, digits and the plus before them, and nothing without a number', () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  for (const number of [
    '+1 555-0100 x2',
    '(555) 0100 ext. 12',
    '(+52) 81 5555 0140',
    '555 0100 +12',
    null,
    undefined,
    '',
  ])
    PhoneUtil.callNumber(number);
  // Seven inputs give four calls, as null, undefined and '' open nothing. A plus survives only
  // ahead of the digits: '(+52)' keeps it, '555 0100 +12' loses it.
  expect(open.mock.calls.map(([address]) => address)).toEqual([
    'tel:+15550100x2',
    'tel:5550100ext12',
    'tel:+528155550140',
    'tel:555010012',
  ]);
});

it('takes the first place that an address leads to', async () => {
  TestBed.configureTestingModule({ providers: [{ provide: Settings, useValue: { current: { mapsKey: 'a key' } } }] });
  const maps = TestBed.inject(GoogleMapsService);
  const results = [{ geometry: { location: { lat: 40, lng: -83 } } }, { geometry: { location: { lat: 1, lng: 1 } } }];
  // `splice(0)` empties the array while answering: the first request gets both places, the second
  // none, which is what makes 'Nowhere' fail.
  const request = vi.fn().mockImplementation(async () => Response.json({ results: results.splice(0) }));
  vi.stubGlobal('fetch', request);
  expect(await maps.geocodeLocation('2250 Foundry Row, Bellhaven')).toEqual({ lat: 40, long: -83 });
  await expect(maps.geocodeLocation('Nowhere')).rejects.toThrow('Could not resolve address');
  expect(String(request.mock.calls[0][0])).toContain('address=2250%20Foundry%20Row%2C%20Bellhaven&key=a%20key');
});
