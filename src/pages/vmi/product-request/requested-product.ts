import { StringUtil } from '../../../models/string-util';
import { ExplainedFailure } from '../../../services/backend-error';
import { WRONG_ORDER, readLimit } from '../stock-limits';

/** A product that the customer wants among those that the distributor looks after, as it was typed. */
export interface RequestedProduct {
  catalogNumber: string;
  manufacturerCode: string;
  minQty: string;
  maxQty: string;
  /** What the organisation found wrong with it. */
  errors?: string[];
}

export interface VmiProductRequestLine {
  catalogNumber: string;
  mfrCode: string;
  minimumQty: number;
  maximumQty: number;
}

type Problems = Partial<Record<'vmiErrors' | 'catalogOrCpnErrorMsgs' | 'quantityErrorMsgs', string[]>>;
/** They stand under a manufacturer code and a catalog number, joined by "||". */
export type ProductProblems = Record<string, Problems>;

export class ProductsRefused extends ExplainedFailure {
  constructor(readonly problems: ProductProblems) {
    super('One or more items failed to upload to VMI. Please see highlighted fields.');
  }
}

/** Phones type curly quotes, which no catalog number has. */
export function straightQuotes(text: string): string {
  return text.replace(/[\u2018\u2019]/g, "'").replace(/[\u201C\u201D]/g, '"');
}

const isSame = (product: RequestedProduct, manufacturerCode: string, catalogNumber: string) =>
  StringUtil.lowercaseEquals(product.catalogNumber, catalogNumber) &&
  StringUtil.lowercaseEquals(product.manufacturerCode, manufacturerCode);

/** What is wrong with a further product. */
export function problemsOf(product: RequestedProduct, others: readonly RequestedProduct[]): string[] {
  const { catalogNumber, manufacturerCode, minQty, maxQty } = product;
  const checks: [isWrong: boolean, problem: string][] = [
    [!(readLimit(minQty)! <= readLimit(maxQty)!), WRONG_ORDER],
    [manufacturerCode.length > 5, 'Mfrcode field length should be restricted to 5.'],
    [catalogNumber.length > 50, 'The field CatalogNumber must be a string with a maximum length of 50.'],
    [
      others.some((other) => isSame(other, manufacturerCode, catalogNumber)),
      'Product added multiple times to the request.',
    ],
  ];
  return checks.filter(([isWrong]) => isWrong).map(([, problem]) => problem);
}

export function requestLine({
  catalogNumber,
  manufacturerCode,
  minQty,
  maxQty,
}: RequestedProduct): VmiProductRequestLine {
  return {
    catalogNumber,
    mfrCode: manufacturerCode,
    minimumQty: readLimit(minQty)!,
    maximumQty: readLimit(maxQty)!,
  };
}

/** The products with what the organisation found wrong with each. */
export function withErrors(products: readonly RequestedProduct[], found: ProductProblems): RequestedProduct[] {
  const marked = products.map((product): RequestedProduct => ({ ...product, errors: undefined }));
  for (const [key, problems] of Object.entries(found)) {
    const [manufacturerCode, catalogNumber = ''] = key.split('||');
    const product = marked.find((each) => isSame(each, manufacturerCode, catalogNumber));
    const { vmiErrors, catalogOrCpnErrorMsgs, quantityErrorMsgs } = problems;
    if (product)
      product.errors = [...(vmiErrors ?? []), ...(catalogOrCpnErrorMsgs ?? []), ...(quantityErrorMsgs ?? [])];
  }
  return marked;
}
