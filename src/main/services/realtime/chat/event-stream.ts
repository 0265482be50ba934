import { isFiniteNumber, type UnknownRecord } from '@shared/core/guards';
import { slices } from '@shared/core/slices';
import { logger } from '../../../logger';
import { heavyTurn } from '../../heavy-turn';
import type { ChatCursors } from './cursor-file';
import type { ChatEventsPage } from './fetch-events';
import { RecentKeys } from './recent-keys';

const RECENT_CHAT_DELIVERY_WINDOW = 1_000;
const SAVE_DELAY_MS = 1_000;
/** Each writes to the mirror, and a page after some days away holds a hundred. */
const EVENTS_PER_TURN = 10;

export interface StreamPorts {
  fetch(after: ChatCursors): Promise<ChatEventsPage | null>;
  apply(event: UnknownRecord, isHistory: boolean): void;
  save(cursors: ChatCursors): void;
}

/** One user's numbered chat events: applies each once, and fetches those that went missing. */
export class ChatEventStream {
  readonly #recentDeliveries = new RecentKeys<number>(RECENT_CHAT_DELIVERY_WINDOW);
  #cursors: ChatCursors;
  /** New to this installation: up to the end of the stream, everything fetched is history. */
  #isColdStart: boolean;
  #catchUp: Promise<boolean> | null = null;
  #isClosed = false;
  #saveTimer: NodeJS.Timeout | undefined;

  constructor(
    stored: ChatCursors | null,
    private readonly ports: StreamPorts,
  ) {
    this.#cursors = stored ?? { delivery: 0, user: null };
    this.#isColdStart = stored === null;
  }

  handleChatEventEnvelope(event: UnknownRecord, fromCatchUp = false): void {
    const { delivery_seq: delivery, user_seq: userSeq } = event;
    if (!isFiniteNumber(delivery)) {
      logger.warn('[MqttRealtime] Ignoring chat event without numeric delivery_seq');
      return;
    }
    // A repeated event moves both cursors too: it may be the fetched copy that closes a gap.
    if (isFiniteNumber(userSeq)) this.#trackUserSeq(userSeq, fromCatchUp);
    if (delivery > this.#cursors.delivery) this.#advance({ delivery });
    if (this.#recentDeliveries.remember(delivery))
      this.ports.apply(event, fromCatchUp && this.#isColdStart);
  }

  /** The pass under way: what it has applied may still be changed or deleted by its later events. */
  get catchUp(): Promise<boolean> | null {
    return this.#catchUp;
  }

  /**
   * Returns whether every event has arrived, and never rejects. A call during a pass is covered by
   * that pass.
   */
  syncMissedChatEvents(): Promise<boolean> {
    this.#catchUp ??= this.#runPass().finally(() => {
      this.#catchUp = null;
    });
    return this.#catchUp;
  }

  async #runPass(): Promise<boolean> {
    try {
      if (!(await this.#fetchToEnd())) return false;
      if (this.#isColdStart) {
        this.#isColdStart = false;
        this.#save();
      }
      return true;
    } catch (error) {
      logger.error('[MqttRealtime] Chat catch-up failed:', error);
      return false;
    }
  }

  /** A page that is still on its way will be dropped. */
  close(): void {
    this.#save();
    this.#isClosed = true;
  }

  /** Returns whether this pass has reached the end of the stream. */
  async #fetchToEnd(): Promise<boolean> {
    // Its own bound: live events raise the cursor past what this pass has yet to fetch.
    let { delivery } = this.#cursors;
    for (;;) {
      const after = { delivery, user: this.#cursors.user };
      const page = await this.ports.fetch(after);
      if (!page || !(await this.#applyFetched(page.events))) return false;
      if (!page.hasMore || page.events.length === 0) return true;
      const fetched = page.events.map((event) => event.delivery_seq).filter(isFiniteNumber);
      delivery = Math.max(delivery, page.nextDeliverySeq, ...fetched);
      const isByUser = after.user !== null;
      if (isByUser ? this.#cursors.user === after.user : delivery === after.delivery) {
        const count = isByUser ? 'user_seq' : 'delivery_seq';
        logger.warn(`[MqttRealtime] Chat catch-up made no ${count} progress — stopping this pass`);
        return false;
      }
    }
  }

  /** False once the stream is closed: the rest of the page belongs to nobody. */
  async #applyFetched(events: readonly UnknownRecord[]): Promise<boolean> {
    for (const some of slices(events, EVENTS_PER_TURN)) {
      await heavyTurn();
      if (this.#isClosed) return false;
      for (const event of some) this.handleChatEventEnvelope(event, true);
    }
    return !this.#isClosed;
  }

  #trackUserSeq(user: number, fromCatchUp: boolean): void {
    // Without a cursor the number is adopted; counting from 0 would call all history lost.
    const cursor = this.#cursors.user ?? user - 1;
    if (user <= cursor) return;
    const missing = user - cursor - 1;
    if (missing > 0 && !fromCatchUp) {
      logger.warn(
        `[MqttRealtime] Chat event gap: user_seq ${user} arrived at cursor ${cursor} — ${missing} event(s) lost, healing from ${cursor}`,
      );
      // The cursor stays, since the catch-up starts from it.
      void this.syncMissedChatEvents();
      return;
    }
    if (missing > 0) {
      logger.warn(
        `[MqttRealtime] Chat stream hole: user_seq ${cursor + 1}..${user - 1} no longer exist (erased/purged), advancing cursor to ${user}`,
      );
    }
    this.#advance({ user });
  }

  #advance(cursors: Partial<ChatCursors>): void {
    this.#cursors = { ...this.#cursors, ...cursors };
    this.#saveTimer ??= setTimeout(() => this.#save(), SAVE_DELAY_MS).unref();
  }

  #save(): void {
    clearTimeout(this.#saveTimer);
    this.#saveTimer = undefined;
    // A cursor from the middle of the history would make the rest of it news after a restart.
    if (!this.#isColdStart) this.ports.save(this.#cursors);
  }
}
