import { addDays, format } from 'date-fns';
import { afterAll, afterEach, expect, test } from 'vitest';
import { holdBarcode } from './barcode';
import { handsOn } from './hands';
import { closeBrowser, openPortal, widthsOf } from './portal';
import type { Portal } from './portal';

let portal: Portal;
afterEach(() => portal.close());
afterAll(closeBrowser);

const { top, tap, button, sees, answer, fail, loseAnswer, asked, back } = handsOn(() => portal);

const field = (label: string) => top().getByLabel(label);
const holds = async (values: Record<string, string>) => {
  for (const [label, value] of Object.entries(values)) await expect.poll(() => field(label).inputValue()).toBe(value);
};
const nextWeek = format(addDays(new Date(), 7), 'yyyy-MM-dd');
const picture = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
);

async function openRepairs(tile: string) {
  await portal.page.getByRole('tab', { name: 'More' }).click();
  await tap('Repair/Warranty');
  const home = portal.shown('page-repair-warranty-home'); // the menu before it has an entry of the same name
  await home.getByRole('button', { name: new RegExp(`^${tile}`) }).click();
}

async function choose(method: string) {
  const { page } = portal;
  await tap(/^Method/);
  await page.getByLabel(method).check();
  await page.locator('info-dialog').getByRole('button', { name: 'OK' }).click();
  await page.locator('info-dialog').waitFor({ state: 'detached' });
}

/** Nobody can hit that moment on purpose, but users do. */
const goBackAsIndicatorFades = () =>
  portal.page.evaluate(() => {
    new MutationObserver((_, observer) => {
      if (document.querySelector<HTMLElement>('ion-loading')?.style.pointerEvents !== 'none') return;
      observer.disconnect();
      document.dispatchEvent(new Event('backbutton'));
    }).observe(document.body, { subtree: true, attributes: true });
  });

test('a broken thing is scanned, photographed and asked about once, and its request found again', async () => {
  portal = await openPortal({ expected: /Failed to load resource/ });
  const { page, errors } = portal;
  await openRepairs('New Request');
  await tap('Save Product to Request');
  await answer('Please enter your product’s Catalog Number.');
  await holdBarcode(page, '784248012130');
  await tap('Scan Barcode');
  await top().locator('product-row').first().click();
  await portal.shown('page-repair-warranty-add-product').waitFor();
  await holds({ 'Catalog #': 'OB2030', Manufacturer: 'OSTV' });
  await field('Catalog #').fill('OB2030-B');
  await field('Serial #').fill('HX-7');
  await field('Additional Notes').fill('Trips <b>often</b>');
  const chooser = page.waitForEvent('filechooser');
  await tap('Take a Photo');
  await (await chooser).setFiles({ name: 'breaker.png', mimeType: 'image/png', buffer: picture });
  await button('Retake Photo').waitFor();

  await tap('Save Product to Request');
  await tap('Submit Request');
  await answer('Please check to make sure you have filled out all fields.');
  await field('Name').fill('Gus Palmgren');
  await field('Additional Emails').fill('yard@site.example\noffice@site.example');
  await field('Required by').fill(nextWeek);
  await field('Quote Expected').fill(nextWeek);
  await tap(/^Cat: /);
  await holds({ 'Catalog #': 'OB2030-B' });
  await field('Serial #').fill('HX-8');
  await tap('Save Product to Request');
  await sees('S/N: HX-8');
  await holds({ Name: 'Gus Palmgren', 'Required by': nextWeek });

  await fail('RepairWarrantySubmit');
  await tap('Submit Request');
  await answer('There was an error submitting the quote request.');
  await loseAnswer('RepairWarrantySubmit');
  await goBackAsIndicatorFades();
  await tap('Submit Request');
  await sees('Your quote was submitted for processing.');
  const sent = await asked('RepairWarrantySubmit');
  expect(sent.length).toBe(2);
  expect(sent[1].body).toMatchObject({
    catalogNumber: 'OB2030-B',
    productId: null, // the scanned product has another number
    additionalEmails: 'yard@site.example,office@site.example',
    filename: expect.stringMatching(/\.jpg$/),
  });

  await page.goBack(); // there is nothing to go back to
  await tap('View Request Details');
  await sees('S/N: HX-8');
  await sees('Trips <b>often</b>');
  await expect.poll(async () => (await widthsOf(top().locator('repair-product img'))).at(0)).toBeGreaterThan(0);
  await page.locator('ion-loading').waitFor({ state: 'detached' });
  await page.goBack();
  await tap('Return Home');
  await page.getByText('View All Products').locator('visible=true').waitFor();
  expect(errors).toEqual([]);
});

test("an option of a processed quote is ordered once, for the quote's account", async () => {
  portal = await openPortal({ expected: /Failed to load resource/ });
  const { page, errors } = portal;
  const total = () => top().locator('order-summary dd').last();
  await fail('RepairProcessedList');
  await openRepairs('Processed Quotes');
  await tap('Try Again');
  await tap(/310432/);
  await tap('Checkout');
  await answer('Please select one of the available options.');
  await top()
    .getByLabel(/^Replace/)
    .check();
  await tap('Checkout');

  await choose('Will Call');
  await expect.poll(() => button('2250 Foundry Row').isDisabled()).toBe(true);
  await total().getByText('$').waitFor();
  await fail('SavedRecentlyUsedAddresses');
  await choose('Our Truck');
  await sees('Choose an Address');
  await expect.poll(() => total().innerText()).toBe('');
  await tap('Choose an Address');
  await top()
    .getByLabel(/Fenwright - Orchard/)
    .check();
  await fail('RepairWarrantyTax');
  await tap('Confirm Shipping Address');
  await answer('There was an error updating the tax.');
  await field('Email').fill('joe@site.example');
  await field('Required by').fill(nextWeek);
  await tap('Checkout');
  await answer('Please check to make sure you have filled out all fields.');
  await sees('Please enter a PO number.');
  await field('PO Number').fill('OPM-9');
  await tap('Checkout');

  await sees('Fenwright - Orchard Point Medical');
  await sees('Calculated at Checkout');
  await top().getByPlaceholder('Enter emails').fill('yard@site.example');
  await tap('Edit Repair/Warranty');
  await portal.shown('page-repair-warranty-processed-quote-detail').waitFor();
  await fail('RepairWarrantyTax');
  await tap('Checkout');
  await answer('There was an error updating the tax.');
  await holds({ Email: 'joe@site.example' });
  await back('page-repair-warranty-processed-quote-detail');
  await tap('Checkout');
  await total().getByText('$').waitFor();
  await holds({ Email: 'joe@site.example', 'PO Number': 'OPM-9' });
  await tap('Checkout');
  await expect.poll(() => top().getByPlaceholder('Enter emails').inputValue()).toBe('yard@site.example');
  await loseAnswer('RepairSubmitOrder');
  await tap('Submit Order');
  await sees('Thank you, we have received your order.');
  expect((await asked('RepairSubmitOrder')).length).toBe(1);
  await tap('View Order Details');
  await sees('OPM-9');
  await back('page-repair-warranty-order-confirmation');
  await tap('Return Home');
  await page.getByText('View All Products').locator('visible=true').waitFor();

  await openRepairs('Orders');
  await tap(/OPM-9/);
  await sees('ORDER INFORMATION');
  await back('page-repair-warranty-order-list');
  await back('page-repair-warranty-home');
  await tap(/^Processed Quotes/);
  await tap(/310432/);
  await sees('Selected Option');
  expect(await top().getByRole('button', { name: 'Checkout' }).count()).toBe(0);
  expect(errors).toEqual([]);
});

test('a request and an order that are answered with nothing are confirmed', async () => {
  portal = await openPortal();
  const { page, errors } = portal;
  // The stand-in's faults would wrap it in a JSON text.
  const answerWith = (service: string, body: string) => page.route(`**/${service}`, (route) => route.fulfill({ body }));
  await openRepairs('New Request');
  await field('Catalog #').fill('PUMP-1');
  await tap('Save Product to Request');
  await field('Required by').fill(nextWeek);
  await field('Quote Expected').fill(nextWeek);
  await answerWith('RepairWarrantySubmit', '');
  await tap('Submit Request');
  await sees('Your quote was submitted for processing.');
  await tap('Return Home');
  await page.getByText('View All Products').locator('visible=true').waitFor();

  await openRepairs('Processed Quotes');
  await tap(/310432/);
  await top()
    .getByLabel(/^Replace/)
    .check();
  await tap('Checkout');
  await choose('Will Call');
  await field('Required by').fill(nextWeek);
  await field('PO Number').fill('OPM-9');
  await tap('Checkout');
  await answerWith('RepairSubmitOrder', 'null');
  await tap('Submit Order');
  await sees('Thank you, we have received your order.');
  expect(errors).toEqual([]);
});

test('a request that arrives late neither swallows the next one nor is sent twice', async () => {
  portal = await openPortal({ expected: /Failed to load resource/ });
  const { errors } = portal;
  const request = async (catalogNumber: string) => {
    await field('Catalog #').fill(catalogNumber);
    await tap('Save Product to Request');
    await field('Required by').fill(nextWeek);
    await field('Quote Expected').fill(nextWeek);
    await tap('Submit Request');
  };
  const submitted = async () => (await asked('RepairWarrantySubmit')).map(({ body }) => body['catalogNumber']);
  await openRepairs('New Request');
  await fail('RepairWarrantySubmit', { strays: true });
  await request('PUMP-1');
  await answer('There was an error submitting the quote request.');
  await portal.arrive();
  await answer('for PUMP-1.');
  await back('page-repair-warranty-add-product');
  await tap('Back');
  await answer('What you have entered will be lost.', 'Yes, Leave');
  await portal.shown('page-repair-warranty-home').waitFor();
  await tap(/^New Request/);
  await request('DRILL-2');
  await sees('Your quote was submitted for processing.');
  expect(await submitted()).toEqual(['PUMP-1', 'DRILL-2']);

  await tap('Return Home');
  await portal.page.getByText('View All Products').locator('visible=true').waitFor();
  await openRepairs('New Request');
  await fail('RepairWarrantySubmit', { strays: true });
  await request('SAW-3');
  const failure = portal.page.locator('ion-alert', { hasText: 'There was an error submitting the quote request.' });
  await failure.getByRole('button', { name: 'OK' }).waitFor();
  await portal.arrive();
  await answer('for SAW-3.');
  expect(await failure.count()).toBe(0);
  await field('Name').fill('Gus Palmgren');
  await tap('Submit Request');
  await answer('for SAW-3 after all, but without your latest changes.', 'No');
  await sees('Your quote was submitted for processing.');
  expect(await submitted()).toEqual(['PUMP-1', 'DRILL-2', 'SAW-3']);
  expect(errors).toEqual([]);
});
