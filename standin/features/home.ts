import { written } from '../apex';
import type { FastifyInstance } from 'fastify';
import { oneOf, own, record } from '../checks';
import { Refusal } from '../errors';
import { originOf, type Org } from '../org';
import { DEMO_USER } from '../seed/people';
import { slides, type Slide } from '../seed/slides';
import type { Row } from '../store';

declare module '../records' {
  interface Records {
    Home_Slide__c: { Name: string; Website__c: string; Sort_Order__c: number; Tablet_Only__c: boolean };
    Recently_Viewed_Product__c: { User__c: string; Product_ID__c: string };
  }
}

const MAX_RECENT = 8;

/** What the home screen shows: the website's slides and the products that the user looked at last. */
export default function (app: FastifyInstance, org: Org): void {
  const { apex } = org;

  // The data travels as a JSON text within the JSON reply.
  apex.post(
    '/Mobile/Home',
    { websiteId: record('Website__c'), deviceType: oneOf('phone', 'tablet'), version: oneOf('1') },
    ({ user, body, origin }) => {
      const shown = org.store
        .find('Home_Slide__c', (slide) => slide.Website__c === body.websiteId.Id)
        .filter((slide) => body.deviceType === 'tablet' || !slide.Tablet_Only__c)
        .sort((a, b) => a.Sort_Order__c - b.Sort_Order__c);
      return written({
        slideWrappers: shown.map((slide) => {
          const records = org.store.find('Attachment', (file) => file.ParentId === slide.Id).map(({ Id }) => ({ Id }));
          return records.length
            ? { imageUrl: null, slide: { ...slide, Attachments: { totalSize: records.length, done: true, records } } }
            : { imageUrl: `${origin}/images/slides/${slide.Name}.svg`, slide };
        }),
        recentlyViewedItems: recentlyViewed(org, user),
      });
    },
  );

  apex.post('/Mobile/GetRVPController', { cartId: own('Cart__c') }, ({ user }) => recentlyViewed(org, user));

  apex.post('/Mobile/AddRVPController', { productId: record('Product'), cartId: own('Cart__c') }, ({ user, body }) => {
    view(org, user.Id, body.productId.Id);
    return 'success';
  });

  app.get<{ Params: { name: string } }>('/images/slides/:name.svg', async (request, reply) => {
    const slide = slides.find(({ name }) => name === request.params.name);
    if (!slide) throw new Refusal(404, 'NOT_FOUND', `There is no slide at ${originOf(request)}${request.url}`);
    return reply.header('cache-control', 'public, max-age=86400').type('image/svg+xml').send(slide.picture);
  });
}

/** The last one first. */
function recentlyViewed({ store }: Org, user: Row<'User'>): Row<'Recently_Viewed_Product__c'>[] {
  return store
    .find('Recently_Viewed_Product__c', (viewed) => viewed.User__c === user.Id)
    .reverse()
    .slice(0, MAX_RECENT);
}

/** A product that is looked at again moves to the front. */
function view({ store }: Org, userId: string, productId: string): void {
  const again = store.find(
    'Recently_Viewed_Product__c',
    (viewed) => viewed.User__c === userId && viewed.Product_ID__c === productId,
  );
  for (const { Id } of again) store.delete('Recently_Viewed_Product__c', Id);
  store.insert('Recently_Viewed_Product__c', { User__c: userId, Product_ID__c: productId });
}

export function seed(org: Org): void {
  const { store } = org;
  const [website] = store.find('Website__c');
  slides.forEach((slide: Slide, at) => {
    const { Id } = store.insert('Home_Slide__c', {
      Name: slide.name,
      Website__c: website.Id,
      Sort_Order__c: at + 1,
      Tablet_Only__c: !!slide.tabletOnly,
    });
    if (slide.uploaded)
      store.insert('Attachment', {
        Name: `${slide.name}.svg`,
        ContentType: 'image/svg+xml',
        ParentId: Id,
        Body: Buffer.from(slide.picture).toString('base64'),
      });
  });

  const [demo] = store.find('User', (user) => user.Username === DEMO_USER);
  for (const number of ['CO520-WHT', 'SSCS-075', 'OB2030', 'EMT-075', 'THHN-12STR-RED-500']) {
    const [product] = store.find('Product', (each) => each.catalogNumber === number);
    view(org, demo.Id, product.Id);
  }
}
