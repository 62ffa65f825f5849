import { availabilityText, dayOf, mayTakePart, shownDay } from './tool-records';
import type { VmiTool } from './tool-records';
import type { ToolTransactionType } from './work-records';

const tool = (state: Partial<VmiTool>) => ({ isActive: true, ...state }) as VmiTool;
const here = tool({ isAvailable: true });
const out = tool({ isAvailable: false, lastCheckOutDate: '2026-03-05' });
const inService = tool({ isAvailable: false, underMaintenance: true, lastCheckOutDate: '2026-03-05' });

it.each<[ToolTransactionType, VmiTool]>([
  ['tool-checkout', here],
  ['maintenance-checkout', here],
  ['tool-checkin', out],
  ['maintenance-checkin', inService],
])('lets only fitting tools take part in a %s', (type, fitting) => {
  expect([here, out, inService, { ...fitting, isActive: false }].filter((each) => mayTakePart(each, type))).toEqual([
    fitting,
  ]);
});

it('shows a day as that day in every zone, and a moment as the day that it is here', () => {
  expect([dayOf('2026-03-05'), dayOf('2026-03-05T00:00:00.000Z'), dayOf(null), dayOf('soon')]).toEqual([
    '2026-03-05',
    '2026-03-05',
    null,
    null,
  ]);
  expect(shownDay(new Date(2026, 2, 5, 23, 30).toISOString())).toBe('3/05/2026');
  expect([here, out, inService].map(availabilityText)).toEqual(['Available', 'Checked out\n3/05/2026', '']);
});
