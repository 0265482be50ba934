/*
 * Decides which incidents may be reported, by counting the distinct ones admitted in a window of
 * one minute. The window opens with the first incident after the last one has run out.
 */
import { isOneOf } from '@shared/core/guards';
import { type Incident, SLOW_KINDS } from './watchdog/protocol';

const WINDOW_MS = 60_000;
const LIMITS = { slow: 3, hangs: 6 } as const;

/** Keeps a struggling machine from flooding the collector, and slowness from hiding a hang. */
export class IncidentBudget {
  #since = Number.NEGATIVE_INFINITY;
  #passed = { slow: new Set<string>(), hangs: new Set<string>() };

  admits({ kind, operation = '', recovered }: Incident, now: number): boolean {
    if (now - this.#since >= WINDOW_MS) {
      this.#since = now;
      this.#passed = { slow: new Set(), hangs: new Set() };
    }
    const budget = isOneOf(SLOW_KINDS, kind) ? 'slow' : 'hangs';
    const passed = this.#passed[budget];
    const key = `${kind}:${operation}:${recovered}`;
    // A fourth distinct slow incident is refused, and so is a repeat. Refusals use up nothing.
    if (passed.size >= LIMITS[budget] || passed.has(key)) return false;
    passed.add(key);
    return true;
  }
}
