import { todayLocalKey } from '@shared/text/format-date';

/**
 * An instant in the one text form that the server stores: UTC with six digits after the second.
 * Strings of this form sort like the times they name.
 */
export type Instant = string;

const PATTERN = /^(\d{4}-\d\d-\d\d)T\d\d:\d\d:\d\d(?:\.(\d{1,9}))?(?:Z|[+-]\d\d:\d\d)$/;

/** Whether the calendar has this day (`YYYY-MM-DD`); dates as such take February 30 for March 2. */
export function isCalendarDay(day: string): boolean {
  const date = new Date(`${day}T00:00:00Z`);
  return !Number.isNaN(date.getTime()) && date.toISOString().startsWith(day);
}

const formatted = (micros: number): Instant => {
  const millis = Math.floor(micros / 1000);
  const rest = String(micros - millis * 1000).padStart(3, '0');
  return `${new Date(millis).toISOString().slice(0, -1)}${rest}Z`;
};

const microsOf = (instant: Instant): number =>
  Date.parse(instant) * 1000 + Number(instant.slice(23, 26));

export const instantOf = (time: number | Date): Instant =>
  formatted(Math.floor(Number(time) * 1000));

/** The instant that a client sent, or null when it is invalid. */
export function parseInstant(value: unknown): Instant | null {
  if (typeof value !== 'string') return null;
  const [, day = '', fraction = ''] = PATTERN.exec(value) ?? [];
  const millis = isCalendarDay(day) ? Date.parse(value) : Number.NaN;
  if (Number.isNaN(millis)) return null;
  const micros = fraction.padEnd(6, '0').slice(3, 6);
  return formatted(millis * 1000 + Number(micros));
}

export const earlier = (a: Instant, b: Instant): Instant => (a < b ? a : b);
export const later = (a: Instant, b: Instant): Instant => (a > b ? a : b);

/**
 * The server's own time. A test may move it. Stamps keep rising whatever the clock does, and each
 * is later than every cursor that a client holds, so that no pull can skip a row.
 */
export class ServerClock {
  /** Milliseconds by which this clock runs ahead of the machine's. */
  offsetMs = 0;
  #latest: Instant = '';

  now(): number {
    return Date.now() + this.offsetMs;
  }

  /** The day where the company is: on this machine. */
  today(): string {
    return todayLocalKey(new Date(this.now()));
  }

  /** Sets the clock to an instant, from which it runs on. */
  set(time: number | Date): void {
    this.offsetMs = Number(time) - Date.now();
  }

  instant(): Instant {
    return instantOf(this.now());
  }

  /** The stamp of a write that is being applied now. */
  stamp(): Instant {
    const now = this.instant();
    this.#latest = now > this.#latest ? now : formatted(microsOf(this.#latest) + 1);
    return this.#latest;
  }

  /** A timestamp from a client, capped at the current time. */
  past(instant: Instant): Instant {
    return earlier(instant, later(this.#latest, this.instant()));
  }

  /** Remembers an instant up to which a client assumes it has everything. */
  handedOut(instant: Instant): void {
    this.#latest = later(this.#latest, instant);
  }
}
