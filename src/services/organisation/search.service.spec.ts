import { TestBed } from '@angular/core/testing';
import { GeneralDataService } from './general-data.service';
import { SearchService, getMfrCatQueryString } from './search.service';

describe('SearchService', () => {
  const fetched = vi.fn();
  const data = {
    getMobileSettings: () => ({ Search_API_URL__c: 'https://search.example/searchv2/' }),
    getHerokuSettings: () => ({ Search_Url__c: 'https://search.example/searchv2/of/searchv2' }),
    getActiveAccount: (): object | undefined => undefined,
    getActiveProfitCenter: () => ({ PC_Location_Number__c: '0417' }),
    getWebsite: () => ({ Id: 'w' }),
    getUserInclusions: () => '',
  };
  let search: SearchService;

  beforeEach(() => {
    vi.stubGlobal('fetch', fetched.mockReset());
    TestBed.configureTestingModule({ providers: [{ provide: GeneralDataService, useValue: data }] });
    search = TestBed.inject(SearchService);
  });
  afterEach(() => vi.unstubAllGlobals());

  it('writes requests as the search service reads them', async () => {
    fetched.mockResolvedValue(new Response('{}'));
    await search.doSearchByKeyword(undefined, { includePricing: true, categories: ['Lighting'] });
    const [address, { body }] = fetched.mock.lastCall!;
    expect(address).toBe('https://search.example/searchv2/');
    expect(body).toBe(
      '{"IncludePricing":true,"IncludeCategories":false,"IncludeFacets":false,"IncludeAvailability":false,' +
        '"Facets":null,"Categories":["Lighting"],"Fields":null,"Paging":null,"Sorting":null,' +
        '"Application":"ZU Dududu","AccountNumber":null,"LocationNumber":"0417","IsGuestAccount":false,' +
        '"ApplySettingsFor":"w"}',
    );
  });

  it('reads a long look-up to its last page, which may be empty', async () => {
    const page = (size: number) => new Response(JSON.stringify({ response: { docs: Array(size).fill({}) } }));
    fetched.mockResolvedValueOnce(page(500)).mockResolvedValueOnce(page(0));
    const found = await search.getProductsByMfrAndCatalogDirect([{ mfrCode: 'A', catalogNumber: '1' }], true);
    expect(found).toHaveLength(500);
    expect(fetched.mock.calls.map(([address, { body }]) => [address, JSON.parse(body).paging.pageNumber])).toEqual([
      ['https://search.example/publicsearch/of/searchv2/advancedSearch', 1],
      ['https://search.example/publicsearch/of/searchv2/advancedSearch', 2],
    ]);
    expect(await search.getProductsByMfrAndCatalogDirect([], true)).toBeNull();
  });

  it.each([
    [{ response: { docs: null } }, []],
    [{ error: 'The index is not available' }, 'failed'],
  ])('takes the reply %j to a look-up for %j', async (reply, outcome) => {
    fetched.mockResolvedValue(Response.json(reply));
    const found = search.getProductsByMfrAndCatalogDirect([{ mfrCode: 'A', catalogNumber: '1' }], true);
    expect(await found.catch(() => 'failed')).toEqual(outcome);
  });

  it.each([
    ['ab1', 'AB1'],
    ['1/2" emt', String.raw`1/2\" EMT`],
    [String.raw`1\/2\"`, String.raw`1\/2\"`],
    ['end\\', String.raw`END\\`],
  ])('looks for the catalog number %s as a value and nothing else', (catalogNumber, value) => {
    const query = getMfrCatQueryString([{ mfrCode: 'x' }, { mfrCode: 'abc', catalogNumber }]);
    expect(query).toBe(
      `((MfrCatalog.keyword:"${value}" OR ZUVMfrCatalog.keyword:"${value}" OR LocalCatalog_Key.keyword:"${value}")` +
        ' AND (MfrName.keyword:"ABC" OR ZUVMfrCode.keyword:"ABC" OR LocalMfrCode_Key.keyword:"ABC"))',
    );
  });
});
