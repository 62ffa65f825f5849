import type { TransactionTool } from '../stock-work/work-records';

const UNKNOWN = 'A tool with this Asset Number does not exist in your tool catalogs. Please remove before continuing.';

/** What the organisation says, and what it means to the user. */
const meanings = [
  ['active tool not found', UNKNOWN],
  ['tool is already checked-out', 'The Tool is unavailable to be checked out.'],
  ['tool is already checked-in', 'The Tool is unavailable to be checked in.'],
  ['tool is not checked-out for maintenance', 'The Tool is not checked out for maintenance.'],
];

/** Why a tool was refused. */
export function failText({ failReason = '' }: TransactionTool): string {
  const reason = failReason.trim();
  return meanings.find(([said]) => reason.toLowerCase().includes(said))?.[1] ?? (reason || UNKNOWN);
}
