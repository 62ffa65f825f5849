import { CapacitorHttp } from '@capacitor/core';
import type { HttpResponse } from '@capacitor/core';
import { deviceTimeout } from './backend-client';

/** Posts the fields as a form, in their order, past the web view: its origin rule would keep the answer away. */
export function postForm(url: string, fields: [name: string, value: string][]): Promise<HttpResponse> {
  return CapacitorHttp.post({
    url,
    ...deviceTimeout,
    headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
    // As a text: a device would send the members of an object in any order.
    data: new URLSearchParams(fields).toString(),
  });
}
