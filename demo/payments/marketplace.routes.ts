/*
 * Lets a company's owner connect a payment account, manage coaching offers, and list and refund
 * purchases. The account passes through fixed steps: creating it stores an id, the account link
 * leads to the provider page, and visiting that page marks it as onboarded, after which the
 * dashboard link works. Apart from that page, each route gets its company from companyOf, and all
 * data is kept under that company.
 */
import { randomUUID } from 'node:crypto';
import { z } from 'zod';
import { Collection } from '../company/collection';
import { parsedBody } from '../http/parsed-body';
import { forbidden, notFound, Refusal } from '../http/refusal';
import { html, json } from '../http/reply';
import { openRoute, route } from '../http/routes';
import type { Caller } from '../people/caller';
import type { RouteFamily } from '../route-family';

const ACCOUNT = 'payment-account';

/**
 * The price has to be a whole number above zero. Status may be left out: a new offer is then a
 * draft, and a changed one keeps the status it had.
 */
const offerBody = z.object({
  title: z.string().trim().min(1),
  service_kind: z.string().min(1),
  price_amount: z.int().positive(),
  currency: z.string().length(3),
  interval: z.string().nullish(),
  status: z.enum(['draft', 'published', 'archived']).optional(),
});

const conflict = (message: string) => new Refusal(409, 'PAYMENT_CONFLICT', message);

/** The marketplace, and a page that plays the payment provider. */
export const routes: RouteFamily = ({ documents, reach }) => {
  const offers = new Collection(documents, 'coaching-offers');
  const purchases = new Collection(documents, 'coaching-purchases');
  const accountOf = (company: string) => documents.read(ACCOUNT, company);

  // Checks the role before anything is looked up. Since the result is the key for accounts, offers
  // and purchases, calling this is what limits a route to the owner's own company.
  function companyOf(caller: Caller): string {
    if (!caller.roles.includes('owner')) throw forbidden('Only the owner manages payments');
    return reach.company(caller);
  }

  // The link uses the host that the request came in on, and contains the account's id, which the
  // provider page compares. Without an account there is nothing to link to, hence the conflict.
  function providerLink(company: string, host: string | undefined) {
    const { id } = accountOf(company);
    if (!id) throw conflict('The company has no payment account');
    return json({ url: `http://${host}/payment-provider/${company}/${id}` });
  }

  return [
    route('GET /api/v1/connect/status', ({ caller }) =>
      json({ onboarded: accountOf(companyOf(caller)).onboarded === true }),
    ),

    route('POST /api/v1/connect/account', ({ caller }) => {
      const company = companyOf(caller);
      // An existing id is used again, so repeating the call neither breaks links already given out
      // nor resets the onboarding.
      const { id, onboarded } = documents.merge(ACCOUNT, company, {
        id: accountOf(company).id ?? `acct_${randomUUID()}`,
      });
      return json({ stripe_account_id: id, charges_enabled: onboarded === true });
    }),

    route('POST /api/v1/connect/account-link', ({ request, caller }) =>
      providerLink(companyOf(caller), request.headers.host),
    ),

    route('POST /api/v1/connect/dashboard-link', ({ request, caller }) => {
      const company = companyOf(caller);
      // An account that exists but isn't onboarded is refused here, whereas the account link
      // accepts it, being the way to get onboarded.
      if (!accountOf(company).onboarded) throw conflict('The payment account is not set up yet');
      return providerLink(company, request.headers.host);
    }),

    // Visiting the link is all the onboarding that the demo asks for.
    openRoute(
      'GET /payment-provider/:company/:account',
      ({ params: { company = '', account } }) => {
        // The page has no caller to check, so the account id in the path must equal the one stored
        // for the company. A company without an account has no id to match and is answered the
        // same way.
        if (accountOf(company).id !== account) throw notFound('Payment account');
        documents.merge(ACCOUNT, company, { onboarded: true });
        return html('<h1>The demo payment account is set up</h1><p>You can close this page.</p>');
      },
    ),

    route('GET /api/v1/coaching/offers', ({ caller }) => json(offers.all(companyOf(caller)))),

    route('POST /api/v1/coaching/offers', ({ request, caller }) =>
      json(
        offers.put(companyOf(caller), {
          status: 'draft',
          ...parsedBody(request, offerBody),
          id: randomUUID(),
        }),
        201,
      ),
    ),

    route('PUT /api/v1/coaching/offers/:id', ({ request, params, caller }) => {
      const company = companyOf(caller);
      // The body is laid over the stored offer, so an omitted status or interval survives. The
      // schema drops unknown keys, which means an id in the body can't replace the stored one.
      return json(
        offers.put(company, {
          ...offers.get(company, params.id),
          ...parsedBody(request, offerBody),
        }),
      );
    }),

    route('DELETE /api/v1/coaching/offers/:id', ({ params, caller }) => {
      const company = companyOf(caller);
      offers.remove(company, offers.get(company, params.id).id);
      return json({ deleted: true });
    }),

    route('GET /api/v1/coaching/purchases', ({ caller }) => json(purchases.all(companyOf(caller)))),

    route('POST /api/v1/coaching/purchases/:id/refund', ({ params, caller }) => {
      const company = companyOf(caller);
      const purchase = purchases.get(company, params.id);
      // Failed purchases are refused, and so is a second refund, because the first has already
      // changed the status to 'refunded'.
      if (purchase.status !== 'succeeded') throw conflict('Only a paid purchase can be refunded');
      // The whole purchase is spread before its status changes, which keeps buyer, amount and
      // date; the reply contains the new status only.
      return json({ status: purchases.put(company, { ...purchase, status: 'refunded' }).status });
    }),
  ];
};
