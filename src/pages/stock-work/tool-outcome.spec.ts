import { traceOf } from './tool-outcome';
import type { VmiTool } from './tool-records';

const at = (state: Partial<VmiTool>) => ({ assetNumber: 'T1', isActive: true, ...state }) as VmiTool;
const out = at({ toolId: 't', isAvailable: false, lastCheckInDate: '2026-03-01' });

it.each<[string, VmiTool, ReturnType<typeof traceOf>]>([
  ['still out', out, 'untouched'],
  ['back', at({ isAvailable: true }), 'moved'],
  ['back and taken again', { ...out, lastCheckInDate: '2026-03-05' }, 'moved'],
  ['in maintenance', at({ underMaintenance: true }), { failReason: 'Tool is already Checked-In' }],
])('a tool whose return got no answer and that is %s', (_, found, expected) => {
  expect(traceOf(found, out, { type: 'tool-checkin' }, 'Dana')).toEqual(expected);
});
