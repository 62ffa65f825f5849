import type { FastifyInstance } from 'fastify';
import { record, text } from '../checks';
import type { Org } from '../org';

declare module '../records' {
  interface Records {
    Product_Keyword__c: { Profit_Center__c: string; Catalog_Number__c: string; Keyword__c: string };
  }
}

/** Names that users give to products; searches find them. */
export default function (_app: FastifyInstance, org: Org): void {
  org.apex.post(
    '/Mobile/ProductKeyword',
    { profitCenterId: record('Profit_Center__c'), catalogNumber: text, keyword: text },
    ({ body }) => {
      org.store.insert('Product_Keyword__c', {
        Profit_Center__c: body.profitCenterId.Id,
        Catalog_Number__c: body.catalogNumber,
        Keyword__c: body.keyword,
      });
    },
  );
}
