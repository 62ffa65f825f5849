import { afterAll, afterEach, expect, test } from 'vitest';
import { holdBarcode } from './barcode';
import { closeBrowser, openPortal } from './portal';
import type { Portal } from './portal';

let portal: Portal;
afterEach(() => portal.close());
afterAll(closeBrowser);

test("the browser's camera reads a barcode into the search", async () => {
  portal = await openPortal();
  const { page, errors } = portal;
  await holdBarcode(page, '036000291452');

  await page.getByPlaceholder('Search Product Catalog').click();
  await page.getByRole('button', { name: 'Scan a Barcode' }).click();
  await expect.poll(() => page.getByPlaceholder('Search Product Catalog').inputValue()).toBe('03600029145');
  await page.locator('page-scanner-backdrop').waitFor({ state: 'detached' });
  expect(errors).toEqual([]);
});
