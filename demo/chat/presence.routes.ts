/*
 * Tracks who is online and relays typing signals. Heartbeats live in a map inside the running
 * server, while the privacy setting goes to the document store. Both feed one function that works
 * out the status others may see, and each update is wrapped so that contacts hear of it only when
 * that visible status differs. Contacts are the people who share a conversation with the user.
 */
import { isOneOf } from '@shared/core/guards';
import { CHAT_PRESENCE_VISIBILITY_VALUES } from '@shared/sdk/schema/vocabulary';
import { badRequest } from '../http/refusal';
import { json, noContent } from '../http/reply';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import { Conversations } from './conversations';

const PRESENCE_LASTS_MS = 60_000;
const STATUSES = ['online', 'away', 'offline'] as const;

/** Presence and typing. Only the privacy setting outlives the server. */
export const routes: RouteFamily = ({ database, documents, broker }) => {
  const conversations = new Conversations(database);
  const heartbeats = new Map<string, { readonly status: string; readonly at: number }>();

  // The stored document is spread over the default, so a user who never chose a setting counts as
  // "contacts".
  const privacyOf = (userId: string) => ({
    presence_visibility: 'contacts',
    ...documents.read('presence-privacy', userId),
  });

  const othersIn = (conversationId: unknown, userId: string) =>
    conversations
      .members(conversationId)
      .map(({ user_id }) => String(user_id))
      .filter((id) => id !== userId);

  // The set keeps a person who shares several conversations with the user from being notified more
  // than once.
  const contactsOf = (userId: string) =>
    new Set(conversations.of(userId).flatMap(({ id }) => othersIn(id, userId)));

  // Age is judged on reading, without a timer: a heartbeat 59,999 ms old still counts, one of
  // 60,000 ms shows as offline. A user with visibility "nobody" appears offline too, whatever
  // their heartbeat says.
  const shownStatusOf = (userId: string) => {
    const last = heartbeats.get(userId);
    const isLive = last && database.clock.now() - last.at < PRESENCE_LASTS_MS;
    return isLive && privacyOf(userId).presence_visibility !== 'nobody' ? last.status : 'offline';
  };

  /** Makes a change, and tells the user's contacts if they see a difference. */
  const change = (uid: string, apply: () => unknown) => {
    const before = shownStatusOf(uid);
    apply();
    const status = shownStatusOf(uid);
    if (status === before) return;
    for (const contact of contactsOf(uid)) broker.publish(contact, 'presence', { uid, status });
  };

  return [
    route('POST /api/v2/chat/presence', ({ caller: { userId }, request }) => {
      const { status } = request.json();
      if (!isOneOf(STATUSES, status)) throw badRequest('Unknown status', { field: 'status' });
      change(userId, () => heartbeats.set(userId, { status, at: database.clock.now() }));
      return noContent;
    }),

    route('GET /api/v2/chat/presence', ({ caller, request }) => {
      // Someone who isn't a contact is reported as offline rather than refused, so the answer
      // doesn't tell the two cases apart. The caller isn't among their own contacts and so reads
      // as offline here as well.
      const contacts = contactsOf(caller.userId);
      const asked = request.query.get('user_ids')?.split(',') ?? [];
      return json(
        asked.map((user_id) => ({
          user_id,
          status: contacts.has(user_id) ? shownStatusOf(user_id) : 'offline',
        })),
      );
    }),

    route('GET /api/v2/chat/presence-privacy', ({ caller }) => json(privacyOf(caller.userId))),

    route('PUT /api/v2/chat/presence-privacy', ({ caller: { userId }, request }) => {
      const { presence_visibility } = request.json();
      if (!isOneOf(CHAT_PRESENCE_VISIBILITY_VALUES, presence_visibility)) {
        throw badRequest('Unknown visibility', { field: 'presence_visibility' });
      }
      change(userId, () => documents.replace('presence-privacy', userId, { presence_visibility }));
      return json(privacyOf(userId));
    }),

    route('POST /api/v2/chat/conversations/:id/typing', ({ caller, params, request }) => {
      // Entering the conversation comes before anything is published, so only a participant can
      // signal typing to the others.
      const { id: cid } = conversations.enter(caller, params.id).conversation;
      const { action } = request.json();
      if (action !== 'start' && action !== 'stop')
        throw badRequest('Unknown action', { field: 'action' });
      const uid = caller.userId;
      for (const other of othersIn(cid, uid))
        broker.publish(other, 'typing', { a: action, cid, uid });
      return noContent;
    }),
  ];
};
