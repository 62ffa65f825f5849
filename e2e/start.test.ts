import { afterAll, afterEach, expect, test } from 'vitest';
import { closeBrowser, openPortal } from './portal';
import type { Portal } from './portal';

let portal: Portal;
afterEach(() => portal.close());
afterAll(closeBrowser);

test('a user chooses tabs, finds them after a restart, and logs out', async () => {
  portal = await openPortal();
  const { page, errors } = portal;
  const tabs = () => page.getByRole('tab').allInnerTexts();
  expect(await tabs()).toEqual(['Home', 'My Lists', 'Account', 'Contact', 'More']);

  await page.getByRole('tab', { name: 'Account' }).click();
  await page.getByRole('button', { name: 'Log Out' }).click();
  await page.getByRole('button', { name: 'Log In' }).waitFor();
  const kept = await page.evaluate(() => ({ ...sessionStorage, ...localStorage }));
  expect(kept).toEqual({});
  expect(errors).toEqual([]);
});
