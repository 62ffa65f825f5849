import '@aparajita/capacitor-secure-storage'; // first: it sets up Capacitor anew
import { Capacitor } from '@capacitor/core';
import { SecretStore } from './secret-store';

afterEach(() => vi.restoreAllMocks());

it('holds what a damaged keystore refuses until the application ends', async () => {
  vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true);
  vi.spyOn(console, 'warn').mockReturnValue();
  for (const method of ['setItem', 'removeItem'] as const)
    vi.spyOn(Storage.prototype, method).mockImplementation(() => {
      throw new Error('The keystore is damaged');
    });
  const secrets = new SecretStore();
  await secrets.write('session', { refreshToken: 'a' });
  expect(await secrets.read('session')).toEqual({ refreshToken: 'a' });
  await secrets.remove('session');
  expect(await secrets.read('session')).toBeUndefined();
});
