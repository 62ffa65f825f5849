import { CartLines } from './cart-lines';

it('tells once of a quantity that cannot be ordered, and keeps what was typed when the cart is read again', () => {
  const stored = { cartLine: { Id: 'a', Quantity_Ordered__c: 10 }, salesMinOrderQuantity: 10, soldInMultiples: 10 };
  const lines = new CartLines();
  lines.take([stored]);
  lines.type('a', 12);
  expect(lines.isNews('a')).toBe(true);
  expect(lines.check()).toContain('multiples of 10');
  expect(lines.isNews('a')).toBe(false);

  lines.take([stored]);
  expect(lines.find('a')?.cartLine.Quantity_Ordered__c).toBe(12);
  expect([...lines.errors()]).toEqual(['a']);

  lines.type('a', 20);
  expect(lines.isNews('a')).toBe(true);
  expect(lines.check()).toBeUndefined();
  expect(lines.isNews('a')).toBe(true);
});
