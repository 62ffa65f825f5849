import { StringUtil } from '../../models/string-util';
import { line, titleOf, when } from '../../components/report-entry/report-row';
import type { ReportEntry, ReportLine, ReportRow } from '../../components/report-entry/report-row';
import { shownDay } from '../stock-work/tool-records';
import type { ToolFilter } from '../stock-work/tool-records';

type Text = string | null;

export interface VmiToolReportEntry extends ReportEntry {
  assetNumber?: Text;
  description?: Text;
  notes?: Text;
  maintenanceType?: Text;
  customerName?: Text;
  accountNumber?: Text;
  catalogName?: Text;
  lastCheckOutDate?: Text;
  lastMaintCheckOutDate?: Text;
  estimatedReturnDate?: Text;
  lastCheckOutBy?: Text;
  isActive?: boolean;
}

export const toolReports = {
  maintenance: {
    label: 'Tools Under Maintenance',
    title: 'Tools Under Maintanance',
    subheader: 'Tools Under Maintenance Report',
    icon: 'zuv-job-info',
    service: 'MaintenanceTools',
  },
  overdue: {
    label: 'Tools Overdue',
    title: 'Tools Overdue',
    subheader: 'Tools Overdue Report',
    icon: 'zuv-alert',
    service: 'OverdueTools',
  },
  available: {
    label: 'Tools Available',
    title: 'Tools Available',
    subheader: 'Tools Available Report',
    icon: 'zuv-check',
    service: 'AvailableTools',
  },
};
export type ToolReportType = keyof typeof toolReports;

const dayLine = (label: string, date?: Text): ReportLine => ({ label, value: shownDay(date) });

export function toolReportRow(entry: VmiToolReportEntry, type: ToolReportType): ReportRow {
  const isInService = type === 'maintenance';
  const place = [
    line('Customer:', entry.customerName),
    line('Account #:', entry.accountNumber),
    line('Catalog:', entry.catalogName),
  ];
  const right: Record<ToolReportType, ReportLine[]> = {
    available: place,
    overdue: [
      dayLine('Last Checkout:', entry.lastCheckOutDate),
      line('Last Checkout By:', entry.lastCheckOutBy),
      dayLine('Est. Return Date:', entry.estimatedReturnDate),
    ],
    maintenance: [
      line('Maintenance Type:', entry.maintenanceType),
      dayLine('Last Maintenance Checkout:', entry.lastMaintCheckOutDate),
      dayLine('Est. Return Date:', entry.estimatedReturnDate),
      { value: entry.isActive ? 'Active' : 'Inactive', classes: `status ${entry.isActive ? 'good' : 'error'}` },
    ],
  };
  return {
    title: titleOf(entry),
    left: [
      line('Mfr Code:', entry.mfrCode),
      ...when(isInService, line('Catalog #:', entry.catalogNumber)),
      line('Asset #:', entry.assetNumber),
      line('Description:', entry.description),
      ...when(type !== 'available', ...place),
      ...when(isInService && entry.notes, line('Notes:', entry.notes)),
    ],
    right: right[type],
  };
}

/** The organisation only sorts the reports. */
export function isReported(entry: VmiToolReportEntry, filter: ToolFilter): boolean {
  const names = ['catalogNumber', 'mfrCode', 'assetNumber'] as const;
  return names.every((name) => !filter[name] || StringUtil.lowercaseContains(entry[name], filter[name]));
}
