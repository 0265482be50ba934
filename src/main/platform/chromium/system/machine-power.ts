import type { Release } from '@shared/core/release';
import type { Power, PowerEvent } from '../../desktop';
import { Emitter } from '../../emitter';

/** The shortest idle time that the browser reports. */
export const IDLE_THRESHOLD_MS = 60_000;

const TICK_MS = 5000;
/** A busy machine may be late by some seconds; only sleep loses more. */
const SLEEP_MS = 30_000;

/**
 * Sleep, lock and idle detection without a native binding: pages report user and screen state, and
 * a clock jump shows that the machine slept.
 */
export class MachinePower implements Power {
  readonly #events = new Emitter<Record<PowerEvent, undefined>>();
  readonly #rhythm: NodeJS.Timeout;
  #lastTick = Date.now();
  #idleSince: number | null = null;
  #locked = false;

  constructor() {
    this.#rhythm = setInterval(() => this.#tick(), TICK_MS);
    this.#rhythm.unref();
  }

  on(event: PowerEvent, listener: () => void): Release {
    return this.#events.on(event, listener);
  }

  idleSeconds(): number {
    return this.#idleSince === null ? 0 : Math.floor((performance.now() - this.#idleSince) / 1000);
  }

  /** Several pages report the same state; only a change counts. */
  userChanged({ idle, locked }: { readonly idle: boolean; readonly locked: boolean }): void {
    if (!idle) this.#idleSince = null;
    else this.#idleSince ??= performance.now() - IDLE_THRESHOLD_MS;
    if (locked === this.#locked) return;
    this.#locked = locked;
    this.#events.emit(locked ? 'lock' : 'unlock', undefined);
  }

  systemShutsDown(): void {
    this.#events.emit('shutdown', undefined);
  }

  stop(): void {
    clearInterval(this.#rhythm);
  }

  /** Sleep can't be detected in advance, so both events fire on waking. */
  #tick(): void {
    const now = Date.now();
    const slept = now - this.#lastTick > TICK_MS + SLEEP_MS;
    this.#lastTick = now;
    if (!slept) return;
    this.#events.emit('suspend', undefined);
    this.#events.emit('resume', undefined);
  }
}
