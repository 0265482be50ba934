/*
 * Serves the legal status, the acceptances with their withdrawal, and the erasures that
 * withdrawals cause. Acceptances belong to a party, which is the caller alone or the caller acting
 * for a company, and `partyOf` decides whether the caller may use it. Accepting compares the
 * request with the current documents and stores a receipt; withdrawing erases the health data,
 * records the erasure and then marks the receipt. Both can be repeated: a known receipt id or a
 * receipt already withdrawn is returned as it stands.
 */
import { z } from 'zod';
import { parsedBody } from '../http/parsed-body';
import { badRequest, forbidden, notFound, Refusal } from '../http/refusal';
import { json } from '../http/reply';
import { route } from '../http/routes';
import { type Caller, holdsOne } from '../people/caller';
import type { RouteFamily } from '../route-family';
import { eraseHealthData } from './health-erasure';
import { LegalRegister, type Party, receiptFor } from './legal-register';

const ERASURE_PAGE = 500;

const decision = z.object({ id: z.guid(), expected_actor_id: z.string() });
/**
 * The name is trimmed, so one made of blanks becomes empty and fails the check for
 * representatives.
 */
const acceptance = decision.extend({
  document_id: z.string(),
  document_hash: z.string(),
  company_id: z.string().optional(),
  actor_name: z.string().trim().optional(),
  authority_confirmed: z.boolean().optional(),
});

const represents = (caller: Caller) => holdsOne(caller.roles, ['owner', 'admin', 'manager']);

/**
 * Without a company the party is the person, and no role is needed. A company must be the caller's
 * own and the caller must hold one of the representing roles.
 */
function partyOf(caller: Caller, companyId: string | null = null): Party {
  if (companyId && (companyId !== caller.companyId || !represents(caller))) {
    throw forbidden('Only its owners and managers represent a company');
  }
  return { userId: caller.userId, companyId };
}

/**
 * Keeps a request that was prepared under one account from being carried out under another.
 */
function assertActor(caller: Caller, expected: string): void {
  if (expected !== caller.userId) throw forbidden('Another account is signed in');
}

export const routes: RouteFamily = (parts) => {
  const { database, documents, epochs } = parts;
  const register = new LegalRegister(documents);

  // Looks through the caller's own receipts and, for a representative, those of the company too. A
  // receipt of somebody else is reported just like an unknown id.
  function receiptOf(caller: Caller, id: string | undefined) {
    const parties = [null, ...(represents(caller) ? [caller.companyId] : [])];
    const receipts = parties.flatMap((companyId) => register.receipts(partyOf(caller, companyId)));
    const receipt = receipts.find((each) => each.id === id);
    if (!receipt) throw notFound('Acceptance');
    return receipt;
  }

  return [
    route('GET /api/v2/legal/status', ({ request: { query }, caller }) => {
      const party = partyOf(caller, query.get('company_id'));
      return json({
        requirements: register.requirements(party, query.get('locale') === 'de' ? 'de' : 'en'),
        erasures: register.erasures(caller.userId).map(({ items: _, ...erasure }) => erasure),
        enforcement: false,
        health_epochs: epochs.of(caller.userId),
      });
    }),

    route('GET /api/v2/legal/acceptances', ({ request: { query }, caller }) => {
      const receipts = register.receipts(partyOf(caller, query.get('company_id')));
      // Offset 100 and limit 50 give the receipts at positions 100 to 149; without parameters the
      // first 50 are sent.
      const offset = Number(query.get('offset') ?? 0);
      return json({ items: receipts.slice(offset, offset + Number(query.get('limit') ?? 50)) });
    }),

    route('POST /api/v2/legal/acceptances', ({ request, caller }) => {
      const body = parsedBody(request, acceptance);
      assertActor(caller, body.expected_actor_id);
      const party = partyOf(caller, body.company_id);
      // Comes before the document check, so a retry gets its receipt even if a newer edition has
      // appeared since the first attempt.
      const repeated = register.receipts(party).find(({ id }) => id === body.id);
      if (repeated) return json(repeated);
      if (party.companyId && !(body.actor_name && body.authority_confirmed)) {
        throw badRequest('A representative must give a name and confirm the authority');
      }
      // Id and hash must both match a current document. An outdated edition matches none and is
      // refused, so a receipt is made only for a text that is still in force.
      const document = register
        .current(party)
        .find(({ id, sha256 }) => id === body.document_id && sha256 === body.document_hash);
      if (!document) throw new Refusal(409, 'document_superseded', 'There is a newer version');
      const act = {
        id: body.id,
        actor_id: caller.userId,
        actor_name: body.actor_name ?? null,
        accepted_at: database.clock.stamp(),
      };
      return json(register.store(receiptFor(document, act)));
    }),

    route('POST /api/v2/legal/acceptances/:id/withdraw', ({ request, params, caller }) => {
      assertActor(caller, parsedBody(request, decision).expected_actor_id);
      const receipt = receiptOf(caller, params.id);
      if (receipt.kind !== 'health_consent') throw badRequest('Only a consent can be withdrawn');
      // A repeated withdrawal keeps the first time stamp and starts no second erasure.
      if (receipt.withdrawn_at) return json(receipt);
      // Erasure and receipt share one time stamp. The receipt is marked last: if the erasure
      // throws, the consent does not yet count as withdrawn and the request can be sent again.
      const withdrawn_at = database.clock.stamp();
      const erasure = eraseHealthData(parts, caller.userId, receipt.scope, withdrawn_at);
      register.storeErasure(caller.userId, erasure);
      return json(register.store({ ...receipt, withdrawn_at }));
    }),

    route('GET /api/v2/legal/acceptances/:id/record', ({ params, caller }) =>
      json(receiptOf(caller, params.id)),
    ),

    route('GET /api/v2/legal/erasures/:id/items', ({ request, params, caller }) => {
      const erasure = register.erasures(caller.userId).find(({ id }) => id === params.id);
      if (!erasure) throw notFound('Erasure');
      // The cursor is an offset, and a missing one becomes 0. With 1200 items the pages start at
      // 0, 500 and 1000; on the last one `end` is 1500, so `has_more` is false.
      const start = Number(request.query.get('cursor'));
      const end = start + ERASURE_PAGE;
      return json({
        items: erasure.items.slice(start, end),
        has_more: end < erasure.items.length,
        next_cursor: String(end),
      });
    }),
  ];
};
