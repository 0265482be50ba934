import { dayKeyInZone } from '@shared/days/client-day';

const DEFAULTS = { maxEntries: 128, maxBytes: 16 * 1024 * 1024, ttlMs: 5 * 60_000 };
const ENTRY_OVERHEAD_BYTES = 128;

type Limits = typeof DEFAULTS;

interface Entry<Value> {
  readonly revision: string;
  readonly value: Value;
  readonly timezone: string;
  readonly day: string | null;
  readonly createdAt: number;
  readonly bytes: number;
}

/**
 * Results that hold for one revision of their inputs and one day of their client. Values are copied
 * in and out, so no caller can change what another one gets.
 */
export class RevisionResultCache<Value> {
  /** Least recently used first. */
  readonly #entries = new Map<string, Entry<Value>>();
  readonly #limits: Limits;
  #bytes = 0;
  #lastReading = -Infinity;

  constructor(options: Partial<Limits> = {}) {
    const limit = (name: keyof Limits) => {
      const value = options[name] ?? 0;
      return Number.isSafeInteger(value) && value > 0 ? value : DEFAULTS[name];
    };
    this.#limits = {
      maxEntries: limit('maxEntries'),
      maxBytes: limit('maxBytes'),
      ttlMs: limit('ttlMs'),
    };
  }

  get(key: string, revision: string): Value | null {
    return structuredClone(this.peek(key, revision));
  }

  /** The stored value itself, for a caller that reads thousands and changes none. */
  peek(key: string, revision: string): Readonly<Value> | null {
    const now = this.#now();
    const entry = this.#remove(key);
    const isValid =
      entry?.revision === revision &&
      now - entry.createdAt < this.#limits.ttlMs &&
      dayKeyInZone(now, entry.timezone) === entry.day;
    if (!isValid) return null;
    this.#add(key, entry);
    return entry.value;
  }

  set(key: string, revision: string, value: Value, timezone: string): void {
    const copy = measuredCopy(value);
    if (copy) this.adopt(key, revision, copy, timezone, this.#now());
    else this.#remove(key);
  }

  /** For a value of known size that nobody else holds, and which may have been computed earlier. */
  adopt(
    key: string,
    revision: string,
    copy: { readonly value: Value; readonly bytes: number },
    timezone: string,
    createdAt: number,
  ): void {
    this.#remove(key);
    const day = dayKeyInZone(createdAt, timezone);
    if (day === null) return;
    const { maxBytes, maxEntries } = this.#limits;
    const bytes =
      copy.bytes + Buffer.byteLength(key + revision + timezone + day) + ENTRY_OVERHEAD_BYTES;
    if (bytes > maxBytes) return;
    for (const oldest of this.#entries.keys()) {
      if (this.#entries.size < maxEntries && this.#bytes + bytes <= maxBytes) break;
      this.#remove(oldest);
    }
    this.#add(key, { revision, value: copy.value, timezone, day, createdAt, bytes });
  }

  deleteWhere(matches: (key: string) => boolean): void {
    for (const key of this.#entries.keys()) if (matches(key)) this.#remove(key);
  }

  clear(): void {
    this.deleteWhere(() => true);
    this.#lastReading = -Infinity;
  }

  /** Once the clock has been set back, no entry's age can be computed any more. */
  #now(): number {
    const now = Date.now();
    if (!(now >= this.#lastReading)) this.clear();
    this.#lastReading = now;
    return now;
  }

  #add(key: string, entry: Entry<Value>): void {
    this.#entries.set(key, entry);
    this.#bytes += entry.bytes;
  }

  #remove(key: string): Entry<Value> | undefined {
    const entry = this.#entries.get(key);
    this.#entries.delete(key);
    this.#bytes -= entry?.bytes ?? 0;
    return entry;
  }
}

/** Null for a value that can't be copied or has no JSON form. */
function measuredCopy<Value>(value: Value): { value: Value; bytes: number } | null {
  try {
    return { value: structuredClone(value), bytes: Buffer.byteLength(JSON.stringify(value)) };
  } catch {
    return null;
  }
}
