import { logger } from '@main/logger';
import type { Release } from '@shared/core/release';

/**
 * Typed listeners of one object. A listener that throws is logged and never keeps the others from
 * receiving the event.
 */
export class Emitter<Events extends object> {
  readonly #listeners = new Map<keyof Events, Set<(payload: never) => void>>();

  on<E extends keyof Events>(event: E, listener: (payload: Events[E]) => void): Release {
    // Wrapped, so that one function can be registered twice and released once.
    const entry = (payload: Events[E]) => listener(payload);
    const listeners = this.#listeners.get(event) ?? new Set();
    listeners.add(entry);
    this.#listeners.set(event, listeners);
    return () => void listeners.delete(entry);
  }

  emit<E extends keyof Events>(event: E, payload: Events[E]): void {
    for (const listener of [...(this.#listeners.get(event) ?? [])]) {
      try {
        (listener as (payload: Events[E]) => void)(payload);
      } catch (error) {
        logger.error(`[Desktop] A listener of "${String(event)}" failed`, error);
      }
    }
  }
}
