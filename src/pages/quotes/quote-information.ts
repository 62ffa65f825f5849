/*
 * Turns a loaded quote into the labelled rows of two accordions, one about the quote itself and
 * one about its shipping. Both functions hand a plain object to accordionItems, so the order in
 * which the keys are written is the order in which the rows are passed on.
 */
import { accordionItems } from '../../models/accordion-item';
import type { AccordionItem } from '../../models/accordion-item';
import type { QuoteDetail } from './quote';

export function quoteInformation(quote: QuoteDetail, placedBy: string | undefined): AccordionItem[] {
  return accordionItems({
    'Account #': quote.accountNumber,
    'Customer PO': quote.customerPO,
    'Quote Type': quote.quoteType,
    Status: quote.status,
    'Job Name': quote.jobName,
    'Placed By': placedBy,
    'Revision #': quote.revisionNumber,
    'Revision Date': quote.revisionDate,
    'Expiration Date': quote.expirationDate,
    'Delivery Date': quote.deliveryDate,
    'Inside Sales Person #': quote.insideSalesPersonNum,
    'Inside Sales Person Name': quote.insideSalesPersonName,
    'Account Manager #': quote.accountManagerNum,
    'Account Manager Name': quote.accountManagerName,
  });
}

/**
 * The caller chooses the label of the state row. It must differ from the other labels, because an
 * equal key would overwrite that row's value.
 */
export function shippingInformation(quote: QuoteDetail, stateLabel: string): AccordionItem[] {
  return accordionItems({
    'Ship Method': quote.shipMethod,
    'Ship To Name': quote.shipToName,
    'Ship Pay Type': quote.shipPayType,
    'Ship Service Level': quote.serviceLevel,
    Carrier: quote.carrier,
    FOB: quote.fobType,
    'Address Line 1': quote.shipAddressLine1,
    'Address Line 2': quote.shipAddressLine2,
    City: quote.shipAddressCity,
    [stateLabel]: quote.shipAddressState,
    Zip: quote.shipAddressZip,
    'Phone / Fax': either(quote.shipPhone, quote.shipFax),
    'Contact / Phone': either(quote.shipContactName, quote.shipContactPhone),
  });
}

/** Both texts, or the one there is. */
function either(...texts: (string | undefined)[]): string {
  // Undefined and empty texts are dropped before joining: "A" and "B" give "A / B", "A" alone
  // gives "A", and neither gives an empty text.
  return texts.filter(Boolean).join(' / ');
}
