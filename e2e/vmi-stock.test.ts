import { afterAll, afterEach, expect, test } from 'vitest';
import { handsOn } from './hands';
import { closeBrowser, openPortal } from './portal';
import type { Portal } from './portal';

let portal: Portal;
afterEach(() => portal.close());
afterAll(closeBrowser);

const { top, button, tap, sees, answer, confirmed, fail, loseAnswer, asked, back } = handsOn(() => portal);
const field = (label: string) => top().getByLabel(label, { exact: true });
const row = (name: string) => top().locator('order-item', { hasText: name });

async function openStock(): Promise<void> {
  portal = await openPortal({ expected: /Failed to load resource/ });
  await portal.page.getByRole('tab', { name: 'More' }).click();
  await tap('Vendor Managed Inventory');
  await tap(/Product Manager/);
}

async function begin(kind: string, way: RegExp): Promise<void> {
  await tap('Place New Order');
  await tap(kind);
  await field('PO #').fill('PO-5');
  await tap('Continue');
  await tap(way);
}

async function findInCatalog(description: string): Promise<void> {
  await tap(/FILTER/);
  await field('Description').fill(description);
  await tap('Apply Filter');
}

test('stock is adjusted in the catalog, over a filter and a draft, and counted by scanning', async () => {
  await openStock();
  await begin('Scan In/Out (Adjustments)', /Browse Product Catalog/);
  await row('THHN-14STR-BLK-2500').getByLabel('Adjustment').selectOption('ScanIn');
  await fail('GetVmiProducts');
  await findInCatalog('conduit');
  await sees('The products could not be loaded.');
  await tap('Try Again');
  await row('EMT-075').getByRole('textbox', { name: 'Quantity' }).fill('4.5');
  await row('EMT-075').getByRole('textbox', { name: 'Quantity' }).press('Enter');
  await sees('The quantity is invalid.');
  await row('EMT-075').getByRole('textbox', { name: 'Quantity' }).fill('4');
  await row('EMT-075').getByLabel('Adjustment').selectOption('ScanIn');
  await row('EMT-075').getByLabel('Line Notes').fill('returned');
  await tap('Back');
  await answer('save your changes', 'Save Draft');
  await confirmed('Order has been saved as a Draft Order.');
  await tap('Back');
  await tap('Close');
  await tap('Back');
  await tap('Draft Orders (2)');
  await tap('PO: PO-5');
  await expect.poll(() => row('THHN-14STR-BLK-2500').getByLabel('Adjustment').inputValue()).toBe('ScanIn');
  await tap('Add to Order');
  await sees('Adjustment: Scan In');
  await tap('Submit Order');
  await sees('Your adjustment transaction has been submitted successfully.');
  const [{ body }] = await asked('VmiScanInOutAdjustmentCreate');
  const line = { QtyOrdered: 4, AdjustmentType: 'ScanIn', lineNotes: 'returned' };
  expect(body['request']).toMatchObject({ productsToOrder: [line] });
  await tap('Return to VMI Account');

  await tap(/Product Manager/);
  await begin('Cycle Count', /Scan Product Barcodes/);
  await field('SKU').fill('EMT-075');
  await sees('34'); // there were 30
  await tap('Update Quantity');
  await answer('all required fields');
  await sees('The quantity is invalid.');
  await field('Qty').fill('12.7');
  await tap('Update Quantity');
  await answer('all required fields');
  await field('Qty').fill('0');
  await button('Update Quantity').dblclick(); // the second tap finds nothing wrong with the emptied form
  await sees('New Qty: 0');
  await tap('Check Out');
  await tap('Submit Order');
  await tap('Return to VMI Account');
  await tap(/Product Manager/);
  await tap('VMI Product Catalog');
  await findInCatalog('conduit');
  await tap('PELG EMT-075');
  await sees('0 Available');
  expect(portal.errors).toEqual([]);
});

test('limits, further products and defaults are saved once, or the user is told', async () => {
  await openStock();
  await fail('DraftOrders', { status: 500, times: undefined });
  await tap('Draft Orders');
  await sees('Your draft orders could not be loaded.');
  await fetch(`${portal.url}/standin/faults`, { method: 'DELETE' });
  await tap('Try Again');
  await sees('Items: 0');
  await tap('Delete PO: PO-4098');
  await answer('Delete Draft Order?', 'Yes');
  await confirmed('PO-4098 has been deleted.');
  await sees('You currently have no draft orders.');
  await back('page-vmi-landing');
  await tap('VMI Product Catalog');
  await findInCatalog('conduit');
  await tap('PELG EMT-075');
  await portal.shown('page-vmi-product-detail').waitFor();
  const change = async () => {
    await tap('Edit EMT-075');
    await field('Min Qty').fill('1,000');
    await tap('Update Product');
    await answer('The minimum quantity must be less than');
    await field('Min Qty').fill('33');
    await tap('Update Product');
  };
  await fail('UpdateVMIQuantities');
  await change();
  await answer('There was an error saving the product.');
  await sees('Min Qty: 20');
  await loseAnswer('UpdateVMIQuantities');
  await change();
  await sees('Min Qty: 33');
  await back('page-vmi-product-catalog');

  await tap('Request New VMI Product');
  const request = async (catalogNumber: string, maker: string) => {
    await field('Catalog #').fill(catalogNumber);
    await field('MFR').fill(maker);
    await field('Min Qty').fill('10');
    await field('Max Qty').fill('20');
    await tap('Add to Request');
  };
  await request('NONE-1', 'NONE');
  await tap('Submit Product Request');
  await answer('One or more items failed');
  await sees('The product was not found in the catalog.');
  await tap('Remove NONE-1');
  await answer('Are you sure', 'Remove');
  await request('EMT-050', 'PELG');
  await tap('Submit Product Request');
  await tap('Return to VMI Account');

  await tap(/Product Manager/);
  await fail('VMISettingsRetrieve');
  await tap('VMI Default Settings');
  await sees('The settings could not be loaded.');
  await tap('Try Again');
  await field('PO #').fill(' PO-99 ');
  await tap('Save Settings');
  await confirmed('Settings have been saved.');
  await portal.preparedForOffline();
  await portal.page.context().setOffline(true);
  await sees('Browsing offline. We’ll reconnect when available.');
  await tap('Place New Order');
  await tap('Cycle Count');
  await expect.poll(() => field('PO #').inputValue()).toBe('PO-99');
  expect(portal.errors).toEqual([]);
});
