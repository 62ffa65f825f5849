import type { ToolTransactionType } from './work-records';

interface Kind {
  name: string;
  /** The heading of what is said about it. */
  details: string;
  /** What the transaction's notes are called. */
  notes: string;
}

export const toolTransactionKinds: Record<ToolTransactionType, Kind> = {
  'tool-checkout': { name: 'Tool Checkout', details: 'Job Details', notes: 'Notes' },
  'tool-checkin': { name: 'Tool Check-in', details: 'Check-in Details', notes: 'Optional Notes' },
  'maintenance-checkout': {
    name: 'Maintenance Checkout',
    details: 'Maintenance Details',
    notes: 'Maintenance Type',
  },
  'maintenance-checkin': { name: 'Maintenance Check-in', details: 'Check-in Details', notes: 'Optional Notes' },
};
