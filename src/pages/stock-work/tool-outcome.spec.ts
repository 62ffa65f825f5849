import { traceOf } from './tool-outcome';
import type { ListedTool, VmiTool } from './tool-records';

const at = (state: Partial<VmiTool>) => ({ assetNumber: 'T1', isActive: true, ...state }) as VmiTool;
const out = at({ toolId: 't', isAvailable: false, lastCheckInDate: '2026-03-01' });

it.each<[string, VmiTool, ReturnType<typeof traceOf>]>([
  ['still out', out, 'untouched'],
  ['back', at({ isAvailable: true }), 'moved'],
  ['back and taken again', { ...out, lastCheckInDate: '2026-03-05' }, 'moved'],
  ['in maintenance', at({ underMaintenance: true }), { failReason: 'Tool is already Checked-In' }],
])('a tool whose return got no answer and that is %s', (_, found, expected) => {
  const sent = { ...out, lastCheckOutBy: null } as unknown as ListedTool; // so earlier releases have kept it
  expect(traceOf(found, sent, { type: 'tool-checkin', sentAt: Date.now() }, 'Dana')).toEqual(expected);
});

it.each<[string, Partial<VmiTool>, ReturnType<typeof traceOf>]>([
  ['was not returned since', { isAvailable: true, lastCheckInDate: '2026-03-01' }, 'untouched'],
  ['may have been taken and returned since', { isAvailable: true, lastCheckInDate: '2026-03-05' }, 'unclear'],
  ['may have gone on to somebody else', { lastCheckOutBy: 'Lee', lastCheckInDate: '2026-03-05' }, 'unclear'],
  ['is ours', { lastCheckOutBy: 'Dana', estimatedReturnDate: '2026-05-01' }, 'moved'],
  [
    'is in maintenance after our earlier use',
    { lastCheckOutBy: 'Dana', estimatedReturnDate: '2026-05-01', underMaintenance: true },
    { failReason: 'Tool is already Checked-Out' },
  ],
])('a tool taken days ago without an answer that %s', (_, found, expected) => {
  const sent = { assetNumber: 'T1', estimatedReturnDate: '2026-05-01' };
  const transaction = { type: 'tool-checkout', sentAt: new Date(2026, 2, 4, 12).getTime() } as const;
  expect(traceOf(at(found), sent, transaction, 'Dana')).toEqual(expected);
});
