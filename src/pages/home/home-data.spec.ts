/*
 * Checks the two helpers that prepare the home page's slides and recently viewed products.
 */
import { inViewedOrder, slideAddresses } from './home-data';

it('takes a slide from its address, else from its first attachment', () => {
  const attached = { slide: { Attachments: { records: [{ Id: '00P1' }, { Id: '00P2' }] } } };
  // The address wins over the attachment, and the empty slide leaves no gap.
  const slides = [{ imageUrl: 'https://a/b.png', ...attached }, attached, {}];
  expect(slideAddresses(slides, 'https://site')).toEqual([
    'https://a/b.png',
    'https://site/servlet/servlet.FileDownload?file=00P1',
  ]);
});

it('keeps the order of viewing and leaves out what is no longer sold', () => {
  // '9' was viewed but not found, '2' found but not viewed; neither appears.
  const viewed = ['3', '9', '1'].map((Product_ID__c) => ({ Product_ID__c }));
  const found = ['1', '2', '3'].map((zuvProductId) => ({ zuvProductId }));
  expect(inViewedOrder(viewed, found)).toEqual([found[2], found[0]]);
});
