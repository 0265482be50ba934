import type { Instant } from '../clock';

/** A server row. Rows never change; a write puts a new one in their place. */
export interface Row {
  readonly updated_at: Instant;
  readonly [column: string]: unknown;
}

/** The rows of one table, by key and in the order of their stamps. */
export class StoredTable {
  readonly #rows = new Map<string, Row>();
  /** Every row ever put, by stamp; those that were replaced are skipped and swept out later. */
  #byStamp: Row[] = [];
  #sorted = true;

  constructor(
    readonly name: string,
    readonly key: string,
  ) {}

  get size(): number {
    return this.#rows.size;
  }

  keyOf(row: Row): string {
    const key = row[this.key];
    if (typeof key !== 'string') throw new Error(`A row of ${this.name} has no key`);
    return key;
  }

  get(key: unknown): Row | undefined {
    return typeof key === 'string' ? this.#rows.get(key) : undefined;
  }

  rows(): IterableIterator<Row> {
    return this.#rows.values();
  }

  put(row: Row): void {
    const last = this.#byStamp.at(-1);
    if (last && row.updated_at < last.updated_at) this.#sorted = false;
    this.#rows.set(this.keyOf(row), row);
    this.#byStamp.push(row);
  }

  remove(key: string): void {
    this.#rows.delete(key);
  }

  /** The latest stamp of the table, deleted rows included. */
  latest(): Instant | null {
    const rows = this.#inOrder();
    for (let at = rows.length - 1; at >= 0; at -= 1) {
      const row = rows[at];
      if (row && this.#isCurrent(row)) return row.updated_at;
    }
    return null;
  }

  /** The rows with a stamp strictly after the instant, in the order of their stamps. */
  *after(instant: Instant): Generator<Row> {
    const rows = this.#inOrder();
    for (let at = firstAfter(rows, instant); at < rows.length; at += 1) {
      const row = rows[at];
      if (row && this.#isCurrent(row)) yield row;
    }
  }

  #isCurrent(row: Row): boolean {
    return this.#rows.get(this.keyOf(row)) === row;
  }

  #inOrder(): readonly Row[] {
    if (this.#byStamp.length > 2 * this.#rows.size + 1000) {
      this.#byStamp = this.#byStamp.filter((row) => this.#isCurrent(row));
    }
    if (!this.#sorted) {
      this.#byStamp.sort((a, b) => compare(a.updated_at, b.updated_at));
      this.#sorted = true;
    }
    return this.#byStamp;
  }
}

const compare = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0);

/** Index of the first row after the instant, by halving. */
function firstAfter(rows: readonly Row[], instant: Instant): number {
  let [low, high] = [0, rows.length];
  while (low < high) {
    const middle = (low + high) >>> 1;
    const row = rows[middle];
    if (row && row.updated_at <= instant) low = middle + 1;
    else high = middle;
  }
  return low;
}
