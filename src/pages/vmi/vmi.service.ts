import { Injectable, inject } from '@angular/core';
import { DataAbstractionService } from './data-abstraction.service';
import type { VmiAccountFormData, VmiOrderType, VmiTransactionSettings } from './vmi-records';

/** The values of the form before an order that most orders share. */
export type SessionSettings = Pick<VmiAccountFormData, 'jobNumber' | 'poNumber' | 'employeeNumber' | 'notes'>;

/** Remembers what the user has entered, until the application ends. */
@Injectable({ providedIn: 'root' })
export class VmiService {
  private readonly data = inject(DataAbstractionService);
  private readonly remembered = new Map<VmiOrderType, SessionSettings>();

  /** The values remembered for this kind of order, else the account's own; nothing without either. */
  async getTransactionSettingsForSession(type: VmiOrderType, accountId: string): Promise<SessionSettings | undefined> {
    const remembered = this.remembered.get(type);
    if (remembered) return remembered;
    const settings = await this.data.retrieveVmiTransactionSettings(accountId);
    return settings ? sessionSettings(settings) : undefined;
  }

  /** For all accounts. */
  saveTransactionSettingsForSession(type: VmiOrderType, formData: VmiAccountFormData): void {
    const { jobNumber, poNumber, employeeNumber, notes } = formData;
    this.remembered.set(type, { jobNumber, poNumber, employeeNumber, notes });
  }
}

function sessionSettings({ jobName, poNumber, employeeNumber, notes }: VmiTransactionSettings): SessionSettings {
  return {
    jobNumber: jobName ?? '',
    poNumber: poNumber ?? '',
    employeeNumber: employeeNumber ?? '',
    notes: notes ?? '',
  };
}
