/*
 * Seeds a company's coaching offers and purchases into the two collections that the marketplace
 * routes read and change.
 */
import { Collection } from '../company/collection';
import type { DataContext } from '../data/demo-data';

const OFFERS = [
  ['Online-Coaching', 'subscription', 14_900, 'published'],
  ['Startpaket 12 Wochen', 'package', 59_000, 'published'],
  ['Technik-Check', 'session', 7900, 'draft'],
] as const;

const PURCHASES = ['succeeded', 'succeeded', 'failed', 'succeeded', 'refunded', 'succeeded'];

/** Offers and purchases. The payment account is left for the owner to connect. */
export function fill({ seed, documents, people: { companyId, clients } }: DataContext): void {
  const offers = new Collection(documents, 'coaching-offers');
  const purchases = new Collection(documents, 'coaching-purchases');
  for (const [title, service_kind, price_amount, status] of OFFERS) {
    // Only a subscription recurs, so the other kinds of service get a null interval.
    const interval = service_kind === 'subscription' ? 'month' : null;
    offers.put(companyId, {
      id: seed.id('offer', title),
      title,
      service_kind,
      price_amount,
      currency: 'eur',
      interval,
      status,
    });
  }
  for (const [index, status] of PURCHASES.entries()) {
    // Even positions buy the subscription and odd ones the package; the draft offer is never sold.
    // The purchase copies title and amount, so later changes to the offer leave it as it was.
    const [offer_title, , amount] = OFFERS[index % 2 === 0 ? 0 : 1];
    // Buyers are every third client: 0, 3, 6 and so on. Where there are too few, the buyer's id
    // and name stay undefined.
    purchases.put(companyId, {
      id: seed.id('purchase', index),
      offer_title,
      buyer_id: clients[index * 3]?.id,
      buyer_name: clients[index * 3]?.name,
      amount,
      currency: 'eur',
      status,
      created_at: seed.instant(-2 - index * 9),
    });
  }
}
