import { CapacitorHttp } from '@capacitor/core';
import { BackendError } from '../backend-error';
import { deviceTimeout } from '../request-time';

/** Downloads a file outside the web view, in which these servers' answers would be blocked (CORS). */
export async function downloadBase64(url: string, headers?: Record<string, string>): Promise<string> {
  const response = await CapacitorHttp.get({ url, headers, responseType: 'blob', ...deviceTimeout });
  if (response.status !== 200) throw new BackendError(response.status, '');
  return response.data;
}
