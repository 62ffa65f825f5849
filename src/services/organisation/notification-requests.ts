import { Injectable, inject } from '@angular/core';
import type { SObject } from '../../models/general-data';
import { notificationRequest, withPushWhereNotified } from '../../models/notification-preferences';
import { logFault } from '../backend-error';
import { BackendClient, quoted } from './backend-client';
import type { QueryResult } from './backend-client';
import { Changes } from './changes';
import { GeneralDataService } from './general-data.service';

const SETTINGS_FIELDS = [
  'Id',
  'Email_Order__c',
  'Sms_Order__c',
  'Push_Order__c',
  'Receive_Order_Status_Emails__c',
  'Receive_Order_Status_Sms__c',
  'Receive_Order_Status_Push__c',
  'Receive_Sales_Order_Update_Emails__c',
  'Receive_Sales_Order_Update_Sms__c',
  'Receive_Sales_Order_Update_Push__c',
  'Receive_Quote_Request_Emails__c',
  'Receive_Quote_Request_Sms__c',
  'Receive_Quote_Request_Push__c',
  'Receive_Quote_Confirmation_Emails__c',
  'Receive_Quote_Confirmation_Sms__c',
  'Receive_Quote_Confirmation_Push__c',
  'Receive_Order_Invoiced_Email__c',
  'Receive_Order_Invoiced_Sms__c',
  'Receive_Order_Ready_Pick_Up_Email__c',
  'Receive_Order_Ready_Pick_Up_Sms__c',
  'Receive_Order_Ship_Email__c',
  'Receive_Order_Ship_Sms__c',
  'Receive_Web_Order_Invoiced_Email__c',
  'Receive_Web_Order_Invoiced_Sms__c',
  'Receive_Web_Order_Ready_Pick_Up_Email__c',
  'Receive_Web_Order_Ready_Pick_Up_Sms__c',
  'Receive_Web_Order_Ship_Email__c',
  'Receive_Web_Order_Ship_Sms__c',
  'Receive_Order_Invoiced_Push__c',
  'Receive_Order_Ready_Pick_Up_Push__c',
  'Receive_Order_Ship_Push__c',
  'Receive_Web_Order_Invoiced_Push__c',
  'Receive_Web_Order_Ready_Pick_Up_Push__c',
  'Receive_Web_Order_Ship_Push__c',
  'Email_Order_All__c',
  'Sms_Order_All__c',
  'Push_Order_All__c',
  'Email_Sales_Order_All__c',
  'Sms_Sales_Order_All__c',
  'Push_Sales_Order_All__c',
  'Email_Quote_All__c',
  'Sms_Quote_All__c',
  'Push_Quote_All__c',
  'Job_Update_Email_Frequency__c',
  'Job_Update_Email_Fri__c',
  'Job_Update_Email_Mon__c',
  'Job_Update_Email_Sat__c',
  'Job_Update_Email_Sun__c',
  'Job_Update_Email_Thurs__c',
  'Job_Update_Email_Tues__c',
  'Job_Update_Email_Wed__c',
  'Receive_Job_Update_Emails__c',
].join(', ');

/** The user's notification preferences and this device's push registration. */
@Injectable({ providedIn: 'root' })
export class NotificationRequests {
  private readonly backend = inject(BackendClient);
  private readonly changes = inject(Changes);
  private readonly generalData = inject(GeneralDataService);

  getUserNotificationSettings(): Promise<QueryResult> {
    const id = quoted(this.generalData.getContact().Id);
    return this.backend.query(`SELECT ${SETTINGS_FIELDS} FROM Contact WHERE Id = ${id}`);
  }

  /** Saves the contact's preferences, given under the names of its fields. */
  async saveNotifications(contact: Record<string, unknown>): Promise<void> {
    const requestOf = (settings: SObject) => notificationRequest(this.generalData.getContact().Id, settings);
    const switchedOn = (request: object) => JSON.stringify(request, (_, value) => value || undefined);
    const body = requestOf(contact);
    await this.changes.set<unknown>({
      about: 'notification settings',
      content: body,
      send: () => this.backend.apex('POST', '/Mobile/SaveNotifications', body),
      find: async () => {
        const { records } = await this.getUserNotificationSettings();
        return switchedOn(requestOf(records[0])) === switchedOn(body) || undefined;
      },
    });
  }

  /** Once the user has allowed push: turns it on wherever the user already gets an e-mail or a text message. */
  async setIosPushNotificationPreferences(): Promise<void> {
    try {
      const { totalSize, records } = await this.getUserNotificationSettings();
      if (totalSize === 1) await this.saveNotifications(withPushWhereNotified(records[0]));
    } catch (error) {
      logFault(error);
      // The user can still choose on the notification settings page.
    }
  }

  savePushRegistration(registrationId: string, deviceUUID: string): Promise<unknown> {
    return this.backend.apex('POST', '/Mobile/SavePushRegistration', { registrationId, deviceUUID });
  }

  removePushRegistration(deviceUUID: string): Promise<unknown> {
    return this.backend.apex('POST', '/Mobile/RemovePushRegistration', { deviceUUID });
  }
}
