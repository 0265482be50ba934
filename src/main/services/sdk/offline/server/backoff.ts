import type { Release } from '@shared/core/release';
import { Emitter } from '../../../../platform/emitter';
import { MAX_SERVER_RETRY_AFTER_MS, retryDelayWithServerFloor } from '../../retry-delay';
import { classifySyncFailure } from './failures';

/** The shortest wait before a repository pushes again automatically. */
export const PUSH_RESCHEDULE_MS = 1500;

/** Twice as long after every failure, and never sooner than the server says. */
const waitAfter = (failures: number, serverMs: number | null): number =>
  retryDelayWithServerFloor(
    Math.min(PUSH_RESCHEDULE_MS * 2 ** (failures - 1), MAX_SERVER_RETRY_AFTER_MS),
    serverMs,
  );

/** How long the server has asked us to back off, per table. */
export class SyncBackoff {
  private readonly waits = new Map<
    string,
    { readonly since: number; readonly waitMs: number; readonly refusals: number }
  >();
  private readonly noted = new WeakSet<object>();
  private readonly events = new Emitter<{ progress: string }>();

  constructor(private readonly now: () => number = Date.now) {}

  retryInMs(table: string): number {
    const wait = this.waits.get(table);
    if (!wait) return 0;
    const elapsed = this.now() - wait.since;
    // A clock that was set back must not lock the table for hours.
    return elapsed < 0 ? 0 : Math.max(0, wait.waitMs - elapsed);
  }

  /** A failure that is reported by several layers counts once. */
  noteFailureOnce(table: string, error: unknown): void {
    if (typeof error === 'object' && error !== null) {
      if (this.noted.has(error)) return;
      this.noted.add(error);
    }
    const { kind, retryAfterMs } = classifySyncFailure(error);
    if (kind !== 'rate_limited' && !(kind === 'server_fault' && retryAfterMs)) return;
    const refusals = (this.waits.get(table)?.refusals ?? 0) + 1;
    const waitMs = waitAfter(refusals, retryAfterMs);
    this.waits.set(table, { since: this.now(), waitMs, refusals });
  }

  /** The table is free again. */
  noteRowSuccess(table: string): void {
    this.waits.delete(table);
  }

  /** The server has taken changes of this table. */
  noteProgress(table: string): void {
    this.noteRowSuccess(table);
    this.events.emit('progress', table);
  }

  /** Fires whenever the server has taken changes, with their table. */
  onProgress(listener: (table: string) => void): Release {
    return this.events.on('progress', listener);
  }
}

export const syncBackoff = new SyncBackoff();

/** A repository's single timer for the next push; two would wake each other's work. */
export class FollowUp {
  private armed: { readonly waitMs: number; readonly release: Release } | null = null;
  private failures = 0;

  constructor(
    private readonly after: (ms: number, run: () => void) => Release,
    private readonly push: () => void,
  ) {}

  /** Does nothing while armed. */
  arm(delayMs: number): void {
    if (this.armed) return;
    const waitMs = Math.max(PUSH_RESCHEDULE_MS, delayMs);
    const release = this.after(waitMs, () => {
      this.armed = null;
      this.push();
    });
    this.armed = { waitMs, release };
  }

  /** A new edit doesn't wait out the long backoff from earlier failures. */
  hasten(): void {
    if (this.armed && this.armed.waitMs <= PUSH_RESCHEDULE_MS) return;
    this.cancel();
    this.arm(PUSH_RESCHEDULE_MS);
  }

  noteSuccess(): void {
    this.failures = 0;
  }

  /** The wait after one more push that got nothing through. */
  delayAfterFailure(serverMs: number | null): number {
    this.failures += 1;
    return waitAfter(this.failures, serverMs);
  }

  cancel(): void {
    this.armed?.release();
    this.armed = null;
  }
}
