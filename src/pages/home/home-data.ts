import { fileAddress } from '../../models/file-address';
import type { RecentlyViewedItem, SlideWrapper } from '../catalog/catalog-requests';

/** The addresses of the slides' pictures; a slide without any picture is left out. */
export function slideAddresses(slides: SlideWrapper[], fullSiteUrl: string): string[] {
  return slides.flatMap(({ imageUrl, slide }) => {
    const attachment = slide?.Attachments?.records?.[0]?.Id;
    if (imageUrl) return imageUrl;
    return attachment ? fileAddress(fullSiteUrl, attachment) : [];
  });
}

/** The products that were found, in the order in which they were viewed. */
export function inViewedOrder<P extends { zuvProductId?: string }>(items: RecentlyViewedItem[], found: P[]): P[] {
  return items.flatMap((item) => found.find((product) => product.zuvProductId === item.Product_ID__c) ?? []);
}
