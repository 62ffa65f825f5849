import { Injectable } from '@angular/core';
import type { HttpResponse } from '@capacitor/core';
import { postForm } from './post-form';

/** Hands card data to the payment gateway's own form. They go nowhere else, and are neither kept nor logged. */
@Injectable({ providedIn: 'root' })
export class PaymentService {
  /** The expiry is the two-digit month and the two-digit year. */
  async postPayment(url: string, cardNumber: string, expiry: string, securityCode: string): Promise<HttpResponse> {
    if (!isSafe(url)) throw new Error('The card form has no secure address');
    return postForm(url, [
      ['billing-cc-number', cardNumber],
      ['billing-cc-exp', expiry],
      ['billing-cvv', securityCode],
    ]);
  }
}

/** The local organisation answers for the gateway, at the address that serves the application itself. */
function isSafe(url: string): boolean {
  const { protocol, origin, hostname } = new URL(url);
  return protocol === 'https:' || (hostname === 'localhost' && origin === location.origin);
}
