/*
 * Defines the kinds of tool reports and turns their entries into rows for display. The keys of
 * toolReports are the report types, and each entry carries the texts, the icon and the service of
 * its report. The list page first drops the entries that isReported refuses and then has
 * toolReportRow arrange the rest by type.
 */
import { line, prose, titleOf, when } from '../../components/report-entry/report-row';
import type { ReportEntry, ReportLine, ReportRow } from '../../components/report-entry/report-row';
import { StringUtil } from '../../models/string-util';
import { shownDay } from '../stock-work/tool-records';
import type { ToolFilter } from '../stock-work/tool-records';

export interface VmiToolReportEntry extends ReportEntry {
  assetNumber?: string;
  description?: string;
  notes?: string;
  maintenanceType?: string;
  customerName?: string;
  accountNumber?: string;
  catalogName?: string;
  lastCheckOutDate?: string;
  lastMaintCheckOutDate?: string;
  estimatedReturnDate?: string;
  lastCheckOutBy?: string;
  isActive?: boolean;
}

/**
 * The keys double as the type passed from page to page, and `service` is the name that
 * ToolRequests posts to. A new key must also get its lines in toolReportRow, which the Record type
 * there enforces.
 */
export const toolReports = {
  maintenance: {
    label: 'Tools Under Maintenance',
    title: 'Tools Under Maintanance',
    subheader: 'Tools Under Maintenance Report',
    icon: 'zuv-maintenance',
    service: 'MaintenanceTools',
  },
  overdue: {
    label: 'Tools Overdue',
    title: 'Tools Overdue',
    subheader: 'Tools Overdue Report',
    icon: 'zuv-overdue',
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

const dayLine = (label: string, date?: string): ReportLine => line(label, shownDay(date));

/**
 * Every type shows customer, account and catalog; the return date is left out for available tools,
 * and status and catalog number appear only for maintenance. An entry under maintenance with
 * isActive missing is shown as inactive.
 */
export function toolReportRow(entry: VmiToolReportEntry, type: ToolReportType): ReportRow {
  const isServiced = type === 'maintenance';
  const place = [
    line('Customer:', entry.customerName),
    line('Account #:', entry.accountNumber),
    line('Catalog:', entry.catalogName),
  ];
  // The lines of all three types are built and one set is picked below by type. The order within
  // each array is the order on the screen.
  const about: Record<ToolReportType, ReportLine[]> = {
    available: place,
    overdue: [
      ...place,
      dayLine('Last Checkout:', entry.lastCheckOutDate),
      line('Last Checkout By:', entry.lastCheckOutBy),
    ],
    maintenance: [
      ...place,
      ...when(entry.notes, prose('Notes:', entry.notes)),
      line('Maintenance Type:', entry.maintenanceType),
      dayLine('Last Maintenance Checkout:', entry.lastMaintCheckOutDate),
    ],
  };
  return {
    title: titleOf(entry),
    description: line('Description:', entry.description),
    figures: [
      line('Asset #:', entry.assetNumber),
      ...when(type !== 'available', dayLine('Est. Return Date:', entry.estimatedReturnDate)),
      ...when(isServiced, {
        value: entry.isActive ? 'Active' : 'Inactive',
        classes: `status ${entry.isActive ? 'good' : 'error'}`,
      }),
    ],
    lines: [
      ...about[type],
      line('Mfr Code:', entry.mfrCode),
      ...when(isServiced, line('Catalog #:', entry.catalogNumber)),
    ],
  };
}

/** The organisation only sorts the reports. */
export function isReported(entry: VmiToolReportEntry, filter: ToolFilter): boolean {
  const names = ['catalogNumber', 'mfrCode', 'assetNumber'] as const;
  // An empty filter field lets everything through, and the filled ones must all match. With only
  // mfrCode set, that one name decides; with nothing set, every entry is reported.
  return names.every((name) => !filter[name] || StringUtil.lowercaseContains(entry[name], filter[name]));
}
