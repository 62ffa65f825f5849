import { Injectable, inject } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Settings } from '../settings';
import { postForm } from './post-form';

type Fields = [name: string, value: string][];

/** Where the gateway's form ended, after all redirects. */
export interface FormResult {
  status: number;
  url: string;
}

const TIMEOUT = 60_000;

/** Hands card data to the payment gateway's own form. They go nowhere else, and are neither kept nor logged. */
@Injectable({ providedIn: 'root' })
export class PaymentService {
  private readonly settings = inject(Settings);

  /** The expiry is the two-digit month and the two-digit year. */
  async postPayment(url: string, cardNumber: string, expiry: string, securityCode: string): Promise<FormResult> {
    if (!isSafe(url, this.settings.current.loginBaseUrl)) throw new Error('The card form has no secure address');
    const fields: Fields = [
      ['billing-cc-number', cardNumber],
      ['billing-cc-exp', expiry],
      ['billing-cvv', securityCode],
    ];
    return Capacitor.isNativePlatform() ? postForm(url, fields) : submitInFrame(url, fields);
  }
}

/**
 * Encrypted; or at the local organisation, which answers for the gateway too. That one counts only where it is the
 * organisation that this installation signs in to: on a customer's phone, any other app could listen on the machine.
 */
function isSafe(url: string, organisation: string): boolean {
  const gateway = new URL(url);
  if (gateway.protocol === 'https:') return true;
  const isLocal = ({ protocol, hostname }: URL) =>
    protocol === 'http:' && ['localhost', '127.0.0.1'].includes(hostname);
  const home = new URL(organisation);
  return isLocal(gateway) && isLocal(home) && gateway.port === home.port;
}

/**
 * In a browser a script may not read what another origin answers. So a hidden frame sends the form, as a page
 * would; the gateway then leads the frame back to this application's origin, where its address can be read.
 */
async function submitInFrame(url: string, fields: Fields): Promise<FormResult> {
  const frame = document.createElement('iframe');
  frame.name = `card-form-${crypto.randomUUID()}`;
  frame.hidden = true;
  frame.setAttribute('sandbox', 'allow-forms allow-same-origin');
  const form = document.createElement('form');
  form.method = 'post';
  form.action = url;
  form.target = frame.name;
  form.hidden = true;
  for (const [name, value] of fields) {
    const input = document.createElement('input');
    input.type = 'hidden';
    input.name = name;
    input.value = value;
    form.append(input);
  }
  document.body.append(frame, form);
  try {
    const ended = endOf(frame);
    form.submit();
    form.remove();
    return await ended;
  } finally {
    frame.remove();
  }
}

function endOf(frame: HTMLIFrameElement): Promise<FormResult> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error('The payment gateway did not answer')), TIMEOUT);
    frame.addEventListener('load', () => {
      try {
        const { location, performance } = frame.contentWindow!;
        if (location.href === 'about:blank') return;
        const [page] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
        // Older browsers report no status; then the address alone tells the outcome.
        resolve({ status: page?.responseStatus || 200, url: location.href });
      } catch {
        reject(new Error('The payment gateway did not lead back'));
      }
      clearTimeout(timer);
    });
  });
}
