/*
 * Sends one message from a staff member to many clients, each in a direct conversation, and
 * reports how it ended for each recipient. A request is first compared with the sender's earlier
 * broadcasts, then validated, then held against the hourly limit; only after that is anything
 * posted. The outcome is kept per sender in the 'chat-broadcasts' document, under the id that the
 * client chose. That record answers repeats and is also what the limit counts.
 */
import { asRecord, type UnknownRecord } from '@shared/core/guards';
import { HOUR_MS } from '@shared/days/civil-day';
import { hasStaffRole } from '@shared/sdk/staff-roles';
import { badRequest, forbidden, Refusal } from '../http/refusal';
import { json } from '../http/reply';
import { nonEmptyText, text, textList } from '../http/request';
import { route } from '../http/routes';
import { type Caller, holdsOne } from '../people/caller';
import type { RouteFamily } from '../route-family';
import { attachmentColumns } from './attachment';
import { Conversations } from './conversations';
import { Messages } from './messages';

const MAX_RECIPIENTS = 500;
const MAX_PER_HOUR = 5;

export const routes: RouteFamily = (parts) => {
  const { database, documents, files, broadcastFaults } = parts;
  const conversations = new Conversations(database);
  const messages = new Messages(parts);

  /** Leaders reach all clients of the company, a trainer those whom she coaches. */
  const clientsOf = ({ userId, companyId, roles }: Caller): ReadonlySet<unknown> => {
    const leads = holdsOne(roles, ['owner', 'admin', 'manager']);
    const assignments = database.find(
      'client_trainer_assignments',
      (row) => row.trainer_id === userId,
    );
    // An assignment names a contract, not a person. The contracts below lead on to the user ids
    // with which recipients are compared.
    const coached = new Set(assignments.map((row) => row.client_contract_id));
    const contracts = database.find(
      'client_contracts',
      ({ id, company_id }) => company_id === companyId && (leads || coached.has(id)),
    );
    return new Set(contracts.map(({ client_id }) => client_id));
  };

  // A wait is the time until an earlier broadcast is an hour old; those past that no longer count.
  // The shortest wait frees the next place: with broadcasts 50, 40, 30, 20 and 10 minutes ago, it
  // is 10 minutes, so the caller is told 600 seconds.
  const assertWithinLimit = (earlier: UnknownRecord) => {
    const waits = Object.values(earlier)
      .map((broadcast) => Number(asRecord(broadcast).at) + HOUR_MS - database.clock.now())
      .filter((wait) => wait > 0);
    if (waits.length < MAX_PER_HOUR) return;
    const retry_after_seconds = Math.ceil(Math.min(...waits) / 1000);
    throw new Refusal(429, 'RATE_LIMITED', 'Too many broadcasts', { retry_after_seconds });
  };

  return [
    route('POST /api/v2/chat/broadcast', ({ caller, request }) => {
      if (!hasStaffRole(caller.roles)) throw forbidden('Only staff may broadcast');
      const body = request.json();
      const id = nonEmptyText(body, 'client_broadcast_id');
      const earlier = documents.read('chat-broadcasts', caller.userId);
      // A repeat gets the stored outcome before any other check, so a retry neither posts again
      // nor runs into the limit.
      if (Object.hasOwn(earlier, id)) return json({ recipients: asRecord(earlier[id]).recipients });

      // Duplicates go before the count, so nobody gets the message twice and 501 ids with one
      // repeated still pass.
      const userIds = [...new Set(textList(body, 'recipient_user_ids'))];
      if (userIds.length === 0 || userIds.length > MAX_RECIPIENTS) {
        throw badRequest(`A broadcast takes 1 to ${MAX_RECIPIENTS} recipients`);
      }
      const attachmentId = text.optional(body, 'attachment_id');
      const columns = {
        content: text.optional(body, 'body_text') ?? '',
        mentioned_user_ids: textList.optional(body, 'mentioned_user_ids') ?? null,
        ...attachmentColumns(files, caller, attachmentId),
      };
      if (!columns.content.trim() && !attachmentId)
        throw badRequest('A message needs a text or an attachment');
      assertWithinLimit(earlier);

      const clients = clientsOf(caller);
      const sendTo = (recipient_user_id: string) => {
        if (!clients.has(recipient_user_id)) {
          return { recipient_user_id, status: 'skipped', error_code: 'not_allowed' };
        }
        // Taking a fault uses it up. As this comes after the check of clients, a recipient who is
        // not allowed leaves the fault in place.
        const fault = broadcastFaults.take(recipient_user_id);
        if (fault) return { recipient_user_id, ...fault };
        messages.post(caller, conversations.direct(caller, recipient_user_id), columns);
        return { recipient_user_id, status: 'sent' };
      };
      const recipients = database.together(() => userIds.map(sendTo));
      // Skipped and failed recipients are recorded too, so a broadcast that reached nobody still
      // counts towards the limit.
      documents.merge('chat-broadcasts', caller.userId, {
        [id]: { at: database.clock.now(), recipients },
      });
      return json({ recipients });
    }),
  ];
};
