import { CapacitorHttp } from '@capacitor/core';
import type { HttpResponse } from '@capacitor/core';
import { longDeviceTimeout } from '../request-time';

/** Posts the fields as a form, in their order, outside the web view, which would block the answer (CORS). */
export function postForm(url: string, fields: [name: string, value: string][]): Promise<HttpResponse> {
  return CapacitorHttp.post({
    url,
    ...longDeviceTimeout,
    headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
    // A text, since a device would send an object's members in any order.
    data: new URLSearchParams(fields).toString(),
  });
}
