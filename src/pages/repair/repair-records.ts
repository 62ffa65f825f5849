import type { SObject } from '../../models/general-data';
import { read } from '../../models/record-reader';
import { quoteDetail } from '../quotes/quote';
import type { QuoteReply } from '../quotes/quote';
import { quoteRequestDetail } from '../quotes/quote-request';

/** What the organisation answers for one request. */
export interface RepairRequestReply {
  quoteRequest: SObject;
  items?: SObject[];
  notes?: SObject[];
}

export type RepairRequest = ReturnType<typeof repairRequest>;

export function repairRequest({ quoteRequest, items, notes }: RepairRequestReply) {
  const request = quoteRequestDetail({ quoteRequest, quoteRequestItems: items, notes });
  return { ...request, ...readNotes(request.quoteRequestNotes), item: request.lineItems.at(0) };
}

/** What the organisation answers for one quote. */
export interface ProcessedRepairReply {
  salesQuoteData: QuoteReply;
  /** What the quote answers. */
  quoteRequest?: RepairRequestReply;
  /** The option that was ordered. */
  webOrderItem?: SObject;
}

export type RepairQuote = ReturnType<typeof repairQuote>;

/** Fails for a quote that offers nothing. */
export function repairQuote(id: string, { salesQuoteData, quoteRequest, webOrderItem }: ProcessedRepairReply) {
  const quote = quoteDetail(salesQuoteData);
  const options = quote.lineItems.filter((line) => !line.isNote);
  if (!options.length) throw new Error('This quote has no options');
  const ordered = read(webOrderItem);
  const order = read(webOrderItem?.['Web_Order__r']);
  const isOrdered = (option: (typeof options)[number]) =>
    option.quoteLineId === ordered.text('Sales_Quote_Line__c') ||
    option.srpSalesQuoteLineId === String(ordered.text('SRP_Sales_Quote_Line_ID__c'));
  return {
    ...quote,
    id,
    options,
    request: quoteRequest ? repairRequest(quoteRequest) : undefined,
    orderedOption: webOrderItem ? options.find(isOrdered) : undefined,
    /** Nothing where the order has none. */
    orderedTax: Number(order.number('Tax_Amount__c')) || undefined,
  };
}

/** The order system knows the broken thing by marks in the notes; what the customer wrote is a note without any. */
export function readNotes(notes: readonly { note?: string }[]) {
  let serialNumber: string | undefined;
  let manufacturerCode: string | undefined;
  let additionalNotes: string | undefined;
  for (const { note } of notes) {
    if (!note) continue;
    const serial = note.indexOf('SN:');
    const maker = note.indexOf('MFR:');
    if (serial >= 0) serialNumber = note.slice(serial + 3, maker < 0 ? undefined : Math.max(maker, serial + 3)).trim();
    if (maker >= 0) manufacturerCode = note.slice(maker + 4).trim();
    if (serial < 0 && maker < 0 && !note.includes('REPAIR/WARRANTY QUOTE')) additionalNotes = note;
  }
  return { serialNumber, manufacturerCode, additionalNotes };
}
