import { TestBed } from '@angular/core/testing';
import type { LsiCartLine } from '../../models/cart';
import type { CartLine, Permissions } from '../../models/general-data';
import { Messages } from '../messages';
import { CartUtil } from './cart-util';
import { GeneralDataService } from './general-data.service';

let permissions: Permissions;
let util: CartUtil;
beforeEach(() => {
  permissions = { showPrices: true };
  TestBed.configureTestingModule({
    providers: [
      { provide: GeneralDataService, useValue: { getPermissions: () => permissions } },
      { provide: Messages, useValue: {} },
    ],
  });
  util = TestBed.inject(CartUtil);
});

const line = (changes: Partial<LsiCartLine>, cartLine: Partial<CartLine> = {}): LsiCartLine => ({
  price: 12.5,
  priceUnitOfMeasure: 'c',
  showPrices: true,
  cartLine: {
    Id: '1',
    Quantity_Ordered__c: 300,
    Cost_Per_Unit__c: 10,
    Cost_Unit_of_Measure__c: 'per hundred',
    ...cartLine,
  },
  ...changes,
});
const quoted = { Sales_Quote__c: 'q', Cost_Per_Unit__c: 1234.5, Cost_Unit_of_Measure__c: 'Per Hundred' };

it.each<[string, LsiCartLine, string, string, Permissions?]>([
  ['a catalog line costs its stored cost', line({}), '$12.50 per hundred', '$30.00'],
  ['typed digits count', line({}, { Quantity_Ordered__c: '50' }), '$12.50 per hundred', '$5.00'],
  ['an unknown unit adds nothing', line({ priceUnitOfMeasure: 'X' }), '$12.50', '$30.00'],
  ['without a price', line({ price: 0 }), 'Call for Price', 'Call for Price'],
  ['custom with a hidden price', line({ showPrices: false }, { Is_Custom__c: true }), 'TBD', 'TBD'],
  ['any other hidden price', line({ showPrices: false }), '', ''],
  ['quoted', line({ price: 0 }, quoted), '$1,234.50 Per Hundred', '$3,703.50'],
  ['quoted, no quantity', line({}, { ...quoted, Quantity_Ordered__c: 0 }), '$1,234.50 Per Hundred', ''],
  ['quoted, no cost', line({}, { ...quoted, Cost_Per_Unit__c: undefined }), '', ''],
  ['at a cost that is no number', line({}, { Cost_Per_Unit__c: NaN }), '$12.50 per hundred', ''],
  ['a closed account', line({}), '', '', { accountClosed: true }],
  [
    'a closed account keeps its quotes',
    line({}, quoted),
    '$1,234.50 Per Hundred',
    '$3,703.50',
    { accountClosed: true },
  ],
  ['a user who may not see prices', line({}, quoted), '', '', { showPrices: false }],
])('%s', (_, shown, unit, extended, rights) => {
  Object.assign(permissions, rights);
  expect([util.getPriceForDisplay(shown), util.getPriceForDisplay(shown, true)]).toEqual([unit, extended]);
});

it('extends catalog prices by their unit code', () => {
  expect(CartUtil.getExtPriceStandard(12.5, 'c', 300)).toBe(37.5);
  expect(CartUtil.getExtPriceStandard(12.5, '', '3')).toBe(37.5);
  expect(CartUtil.getExtPriceStandard(12.5, 'M', 0)).toBeNull();
  expect([CartUtil.setUOMtext('M'), CartUtil.setUOMtext('e')]).toEqual(['per thousand', '']);
});
