import { offersOf, pairsOf } from './catalog-offers';

it('asks once for each product of the catalog, its first slash escaped', () => {
  const matchups = [
    { MfrCode: 'a', CatalogNumber: '1/2/3' },
    { MfrCode: 'A', CatalogNumber: '1/2/3' },
    { MfrCode: ' ', CatalogNumber: '4' },
    {},
  ];
  const Products = [{ Id: 'p', Name: 'Pipe', ProductMatchups: matchups }];
  const pairs = pairsOf([{ Id: 'c', Name: 'Pipes', ProductGroups: [{ Id: 'g', Name: 'All', Products }] }]);
  expect(pairs).toEqual([{ mfrCode: 'A', catalogNumber: '1\\/2/3' }]);
  expect(pairsOf([{ Id: 'd', Name: 'Empty' }])).toEqual([]);
});

it('knows a product by each pair of its names', () => {
  const found = { MfrName: 'Acme', ZUVMfrCode: 'AC', MfrCatalog: 'x-1', LocalCatalog_Key: '77', Price: 5 };
  const offers = offersOf([{ ...found, StockIndicator_Key: '(NULL)' }]);
  expect([...offers.keys()]).toEqual(['ACME||X-1', 'AC||X-1', 'ACME||77', 'AC||77']);
  expect(offers.get('AC||77')!.product).toMatchObject({ manufacturerCode: 'AC', catalogNumber: '77', price: 5 });
  expect(offersOf(null).size).toBe(0);
});
