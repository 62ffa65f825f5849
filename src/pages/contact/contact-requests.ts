/*
 * Sends the contact pages' two requests to the backend, both as POST. Each reads the website's id
 * at the moment of the call, so nothing is kept here between calls. Neither catches a failure;
 * that is left to the calling page.
 */
import { Injectable, inject } from '@angular/core';
import type { SObject } from '../../models/general-data';
import { BackendClient } from '../../services/organisation/backend-client';
import { GeneralDataService } from '../../services/organisation/general-data.service';

/**
 * Any part may be absent: the contact page then uses an empty list of addresses or shows one sales
 * person fewer.
 */
export interface ContactUsData {
  publicEmailAddresses?: string[];
  insideSalesPerson?: SObject;
  outsideSalesPerson?: SObject;
}

/** Asks the branch whom to turn to, and writes to it. */
@Injectable({ providedIn: 'root' })
export class ContactRequests {
  private readonly backend = inject(BackendClient);
  private readonly generalData = inject(GeneralDataService);

  getContactUsData(): Promise<ContactUsData> {
    return this.backend.apex('POST', '/Mobile/ContactUs', { websiteId: this.generalData.getWebsite().Id });
  }

  /** `email` is where the user wants the answer. */
  submitContactUsForm(name: string, email: string, subject: string, message: string): Promise<unknown> {
    // Needs an active account besides the website, unlike the request above.
    return this.backend.apex('POST', '/Mobile/ContactUsForm', {
      contactUsName: name,
      contactUsEmail: email,
      contactUsMessage: message,
      contactUsSubject: subject,
      websiteId: this.generalData.getWebsite().Id,
      accountId: this.generalData.requireActiveAccount().Id,
    });
  }
}
