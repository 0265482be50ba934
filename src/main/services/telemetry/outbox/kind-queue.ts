/*
 * Keeps the events of one kind in the SQLite outbox and uploads them in batches. `enqueue` turns
 * payloads into rows and writes them together; `flush` repeats #sendNext, which takes the oldest
 * rows, deletes those that cannot be sent and uploads the rest. Rows stay in the table until they
 * are delivered, rejected or dropped, so they outlast the process, while cooldown, failure count
 * and rejected token live in memory. Before writing and before sending, the check from
 * #captureState tells whether user, actor and generation are still the same.
 */
import { randomUUID } from 'node:crypto';
import { setImmediate as nextTurn } from 'node:timers/promises';
import { asRecord, parseJson } from '@shared/core/guards';
import { slices } from '@shared/core/slices';
import { logger } from '../../../logger';
import { actorScopeOf } from '../../performance/main-usage';
import { beginDesktopPerformance } from '../../performance/telemetry';
import { tokenClaims } from '../../sdk/auth/token-claims';
import { retryDelayWithServerFloor, waitUntil } from '../../sdk/retry-delay';
import type { EventKindSpec } from './kinds';
import type { NewRow, OutboxRow, SqliteEventOutboxStore } from './store';
import { batchIdempotencyKey, sendBatch, UNAUTHORIZED, type UploadResult } from './upload';

const MAX_DOUBLINGS = 5;
const MAX_COOLDOWN_MS = 300_000;
const ROWS_PER_TURN = 1000;

export interface OutboxSession {
  getUserId(): string | null;
  getAccessToken(): Promise<string | null>;
  getApiBaseUrl(): string;
}

const idsOf = (rows: readonly OutboxRow[]) => rows.map(({ id }) => id);

/** Queues and delivers the events of one kind. */
export class KindQueue {
  /** Raised by `clear`, which thereby voids whatever is waiting. */
  #generation = 0;
  /**
   * Two flushes at once would send the same rows, since `take` leaves them in the table.
   */
  #inFlight = false;
  #cooldownUntil = 0;
  #consecutiveFailures = 0;
  /**
   * The token that met a 401. The pause ends as soon as the session hands out a different one.
   */
  #rejectedToken: string | null = null;

  constructor(
    readonly spec: EventKindSpec,
    private readonly store: SqliteEventOutboxStore,
    private readonly session: OutboxSession,
  ) {}

  /** Returns how many were queued: 0 when they were refused. */
  async enqueue(payloads: readonly unknown[]): Promise<number> {
    const { spec, store } = this;
    const { kind, cap, flushAtDepth = Number.POSITIVE_INFINITY } = spec;
    const actor = spec.actorScope?.();
    // `undefined` means that the kind has no scope. `null` means that it has one but there is no
    // actor now, so the events could not be assigned and are refused.
    if (payloads.length === 0 || actor === null || !this.#isEnabled()) return 0;
    if (!spec.queueWhileSignedOut && !this.session.getUserId()) return 0;
    // Captured before the first wait: a sign-out, a change of company or a clear during a wait
    // makes the check fail, and nothing is written.
    const isUnchanged = this.#captureState();
    if (!(await store.ready()) || !isUnchanged()) return 0;

    // All rows of a call share this time; the store orders such ties by rowid, so they leave in
    // the order of the payloads.
    const queuedAt = Date.now();
    const rows: NewRow[] = [];
    for (const slice of slices(payloads, ROWS_PER_TURN)) {
      for (const value of slice) {
        const payload = JSON.stringify(actor ? { actor, value } : value);
        rows.push({ id: randomUUID(), kind, payload, queuedAt });
      }
      // Building a backlog's rows costs as much as writing them, so the write gets its own turn.
      if (payloads.length > ROWS_PER_TURN) await nextTurn();
    }
    if (!isUnchanged()) return 0;
    const written = store.insert(rows);
    if (written === 0) return 0;
    // Trimmed after the insert, so that the new rows count too: with a cap of 250, 255 events
    // leave the newest 250.
    const dropped = store.trim(kind, cap);
    if (dropped > 0) this.#warn(`queue exceeded ${cap} rows; dropped ${dropped} oldest events`);
    if (Number.isFinite(flushAtDepth) && store.count(kind) >= flushAtDepth)
      this.flushInBackground();
    return written;
  }

  /** Sends batch after batch, up to the first failure. */
  async flush(): Promise<void> {
    if (this.#inFlight || waitUntil(this.#cooldownUntil) > 0) return;
    // No await stands between the check above and this line, so two calls cannot both get past it.
    this.#inFlight = true;
    const finish = beginDesktopPerformance('analytics.flush', {
      phase: 'flush',
      queue: this.spec.kind,
    });
    try {
      let step = (await this.store.ready()) ? 'more' : 'done';
      while (step === 'more') step = await this.#sendNext();
      finish(step === 'failed' ? 'error' : 'ok');
    } catch (error) {
      finish('error');
      throw error;
    } finally {
      // Without the reset after a throw, this queue would never flush again.
      this.#inFlight = false;
    }
  }

  flushInBackground(): void {
    this.flush().catch((error) => this.#warn('flush failed', error));
  }

  clear(): void {
    // A request that has already left is not called back. Its rows are gone, so what it later does
    // to them by id matches nothing.
    this.#generation += 1;
    this.store.trim(this.spec.kind, 0);
  }

  async #sendNext(): Promise<'more' | 'done' | 'failed'> {
    const { spec, store, session } = this;
    // A kind that has been switched off loses its backlog at the next flush.
    if (!this.#isEnabled()) {
      store.trim(spec.kind, 0);
      return 'done';
    }
    const actor = spec.actorScope?.();
    if (actor === null || (!spec.queueWhileSignedOut && !session.getUserId())) return 'done';
    const taken = store.take(spec.kind, spec.batchSize);
    if (taken.length === 0) return 'done';
    const sendable = this.#dropUnsendable(taken, actor);
    const [first] = sendable;
    // The whole take was unsendable and is deleted by now, so the next round reaches newer rows.
    if (!first) return 'more';
    // A batch that the server may have booked goes again as it was, without newer rows.
    const rows = sendable.filter(({ batch_key }) => batch_key === first.batch_key);

    const isUnchanged = this.#captureState();
    const token = await session.getAccessToken();
    // `done` leaves the rows queued and sets no cooldown, so the next trigger can try again.
    if (!token || !isUnchanged() || token === this.#rejectedToken) return 'done';
    const claims = tokenClaims(token);
    // The session can look unchanged while the token is for another user or company, so its claims
    // are compared as well.
    if (actor && actor !== actorScopeOf(claims?.userId, claims?.companyId)) return 'done';

    const result = await sendBatch(spec, {
      apiBaseUrl: session.getApiBaseUrl(),
      token,
      payloads: rows.map(({ value }) => value),
      key: first.batch_key ?? this.#seal(idsOf(rows)),
    });
    if (result.reason === UNAUTHORIZED && spec.pauseOnUnauthorized) this.#rejectedToken = token;
    if (result.outcome !== 'ok') {
      this.#fail(idsOf(rows), result);
      return 'failed';
    }
    store.remove(idsOf(rows));
    this.#consecutiveFailures = 0;
    this.#cooldownUntil = 0;
    // A full take may have more rows behind it, and rows with another key were left out. With 1
    // and 2 sealed and 3 new, 2 < 3 gives `more`, and 3 goes next.
    return taken.length === spec.batchSize || rows.length < sendable.length ? 'more' : 'done';
  }

  /** Stored before the request leaves: the process may end before a response comes. */
  #seal(ids: readonly string[]): string | null {
    // Rows of these kinds stay unsealed, so newer rows may join a batch that is repeated.
    if (this.spec.idempotency === 'none') return null;
    const key = batchIdempotencyKey(ids);
    this.store.seal(ids, key);
    return key;
  }

  /** Deletes rows that are unreadable, too old or another actor's, and returns the others. */
  #dropUnsendable(rows: readonly OutboxRow[], actor: string | undefined) {
    const { maxAgeMs = Number.POSITIVE_INFINITY } = this.spec;
    const payloadOf = ({ payload, queued_at }: OutboxRow) => {
      if (Date.now() - queued_at > maxAgeMs) return undefined;
      const stored = parseJson(payload);
      // Without an actor the stored JSON is the payload itself; with one it is the wrapper `{
      // actor, value }` written by `enqueue`.
      if (!actor) return stored;
      return asRecord(stored).actor === actor ? asRecord(stored).value : undefined;
    };
    const read = rows.map((row) => ({ ...row, value: payloadOf(row) }));
    // Only `undefined` marks a row for deletion; a value such as 0 or false is sent.
    const unsendable = read.filter(({ value }) => value === undefined);
    this.store.remove(idsOf(unsendable));
    if (unsendable.length > 0)
      this.#warn(`dropped ${unsendable.length} rows with unreadable payloads`);
    return read.filter(({ value }) => value !== undefined);
  }

  #fail(ids: readonly string[], { outcome, reason, retryAfterMs }: UploadResult): void {
    const { kind, actorScope, failureCooldownMs, alertAfterConsecutiveFailures } = this.spec;
    const failures = ++this.#consecutiveFailures;
    // From 10 s the first failures give 10, 20 and 40 s. From the sixth on the factor stays at 32,
    // and the resulting 320 s are cut to 300. Kinds without an actorScope keep their plain
    // cooldown.
    const doubled = failureCooldownMs * 2 ** Math.min(failures - 1, MAX_DOUBLINGS);
    const localMs = actorScope ? Math.min(doubled, MAX_COOLDOWN_MS) : failureCooldownMs;
    this.#cooldownUntil = Date.now() + retryDelayWithServerFloor(localMs, retryAfterMs);
    // Equality logs once per run of failures. The count starts at 1, so a setting of 0 never
    // matches.
    if (failures === alertAfterConsecutiveFailures) {
      logger.error(
        `[event-outbox] ${kind}: ${failures} consecutive upload failures (${reason}); this data is not reaching the server`,
      );
    }
    if (outcome === 'keep') {
      this.store.recordFailure(ids, reason);
    } else {
      this.store.remove(ids);
      this.#warn(`server rejected the batch (${reason}); dropped ${ids.length} events`);
    }
  }

  #isEnabled(): boolean {
    return this.spec.enabled?.() ?? true;
  }

  /** Returns the check to make after a wait. */
  #captureState(): () => boolean {
    const state = () =>
      `${this.#generation} ${this.session.getUserId()} ${this.spec.actorScope?.()}`;
    const before = state();
    return () => this.#isEnabled() && state() === before;
  }

  #warn(text: string, ...values: unknown[]): void {
    logger.warn(`[event-outbox] ${this.spec.kind}: ${text}`, ...values);
  }
}
