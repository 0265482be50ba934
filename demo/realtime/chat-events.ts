import { DAY_MS } from '@shared/days/civil-day';
import { badRequest } from '../http/refusal';
import { json, type Reply } from '../http/reply';
import type { Call } from '../http/routes';
import type { Commit, Database } from '../tables/database';
import type { Broker } from './broker';
import { type ChatHappening, deliveryOf, happeningOf } from './chat-envelope';

const KEPT_MS = 30 * DAY_MS;
const LARGEST_PAGE = 100;

interface ChatEvent extends ChatHappening {
  /** Rises over all deliveries to all people. */
  readonly delivery_seq: number;
  /** The recipient's own count. */
  readonly user_seq: number;
}

interface Stream {
  readonly last: number;
  readonly events: readonly { readonly at: number; readonly event: ChatEvent }[];
}

export interface ChatEventsState {
  readonly deliveries: number;
  readonly streams: readonly (readonly [userId: string, stream: Stream])[];
}

/**
 * What becomes of an event out of the ordinary: `erased` leaves a hole in the count, `missed` is
 * kept but not published, `twice` is published twice.
 */
export type ChatEventTrouble = 'erased' | 'missed' | 'twice';

/** The numbered stream of chat events that each person can receive live and replay for 30 days. */
export class ChatEvents {
  /** Older servers know only the count over all deliveries. */
  countsPerPerson = true;
  readonly #troubles: ChatEventTrouble[] = [];
  readonly #streams: Map<string, Stream>;
  #deliveries: number;

  constructor(
    private readonly database: Database,
    private readonly broker: Broker,
    state: ChatEventsState = { deliveries: 0, streams: [] },
  ) {
    this.#streams = new Map(state.streams);
    this.#deliveries = state.deliveries;
  }

  get state(): ChatEventsState {
    return { deliveries: this.#deliveries, streams: [...this.#streams] };
  }

  /** For the next deliveries, one each. */
  next(...troubles: readonly ChatEventTrouble[]): void {
    this.#troubles.push(...troubles);
  }

  /** Drops what was kept, as after a long absence; the counts go on. */
  forget(): void {
    for (const [userId, { last }] of this.#streams) this.#streams.set(userId, { last, events: [] });
  }

  follow(commits: readonly Commit[]): void {
    for (const commit of commits) {
      const conversation = this.#conversationOf(commit);
      const happening = happeningOf(commit, conversation);
      if (!happening) continue;
      for (const userId of this.#membersOf(conversation, commit)) {
        this.#deliver(userId, happening);
        if (commit.table === 'chat_messages') this.#publishPlain(userId, happening, commit);
      }
    }
  }

  page({ request: { query }, caller }: Call): Reply {
    const count = query.has('after_user_seq') ? 'user_seq' : 'delivery_seq';
    const after = Number(query.get(`after_${count}`) ?? Number.NaN);
    const limit = Number(query.get('limit') ?? LARGEST_PAGE);
    if (!Number.isSafeInteger(after) || !(limit >= 1)) throw badRequest('Malformed bound or limit');
    const since = this.database.clock.now() - KEPT_MS;
    const open = (this.#streams.get(caller.userId)?.events ?? []).filter(
      ({ at, event }) => at > since && event[count] > after,
    );
    const events = open.slice(0, Math.min(limit, LARGEST_PAGE)).map(({ event }) => event);
    return json({
      events: events.map((event) => this.#withCount(event)),
      has_more: events.length < open.length,
      next_delivery_seq: events.at(-1)?.delivery_seq,
    });
  }

  #conversationOf({ table, row }: Commit): unknown {
    if (table === 'chat_conversations') return row.id;
    return (
      row.conversation_id ?? this.database.get('chat_messages', row.message_id)?.conversation_id
    );
  }

  /** Whoever takes part, and whom this very write has removed. */
  #membersOf(conversation: unknown, { table, row }: Commit): ReadonlySet<string> {
    const members = this.database.find(
      'chat_conversation_participants',
      ({ conversation_id, is_active }) => conversation_id === conversation && is_active !== false,
    );
    const own = table === 'chat_conversation_participants' ? [row] : [];
    return new Set([...members, ...own].map(({ user_id }) => String(user_id)));
  }

  #deliver(userId: string, happening: ChatHappening): void {
    const { last, events } = this.#streams.get(userId) ?? { last: 0, events: [] };
    this.#deliveries += 1;
    const event = { ...happening, delivery_seq: this.#deliveries, user_seq: last + 1 };
    const trouble = this.#troubles.shift();
    const at = this.database.clock.now();
    const kept = events.filter((entry) => entry.at > at - KEPT_MS);
    if (trouble !== 'erased') kept.push({ at, event });
    this.#streams.set(userId, { last: event.user_seq, events: kept });
    if (trouble === 'erased' || trouble === 'missed') return;
    for (let copies = trouble === 'twice' ? 2 : 1; copies > 0; copies -= 1) {
      this.broker.publish(userId, 'chat/events', this.#withCount(event));
    }
  }

  /** The older way, side by side with the events: the row itself, or its new status. */
  #publishPlain(userId: string, { event_type }: ChatHappening, { row, operation }: Commit): void {
    const body =
      event_type === 'message.delivered'
        ? { op: operation, table: 'chat_message_status', data: deliveryOf(row) }
        : { op: operation, data: row };
    this.broker.publish(userId, 'chat', body);
  }

  #withCount({ user_seq, ...event }: ChatEvent): object {
    return this.countsPerPerson ? { ...event, user_seq } : event;
  }
}
