import type { Instant } from '../clock';

/** A server row. Rows never change; a write puts a new one in their place. */
export interface Row {
  readonly updated_at: Instant;
  readonly [column: string]: unknown;
}

/** Rows too many to keep: generated on demand, in the order of their stamps. */
export interface GeneratedRows {
  readonly count: number;
  at(index: number): Row;
  /** Index of the row with this key, -1 when there is none. */
  indexOf(key: string): number;
  /** Indexes of one user's rows, found without making everybody's. */
  indexesOfUser(userId: unknown): readonly number[];
}

const NOTHING: GeneratedRows = {
  count: 0,
  at: () => {
    throw new Error('No rows are generated');
  },
  indexOf: () => -1,
  indexesOfUser: () => [],
};

/** The rows of one table, by key and in the order of their stamps. */
export class StoredTable {
  readonly #rows = new Map<string, Row>();
  /** Every row ever put, by stamp; those that were replaced are skipped and swept out later. */
  #byStamp: Row[] = [];
  #sorted = true;
  #generated = NOTHING;
  /** Generated rows that have been written or removed since. */
  readonly #overtaken = new Set<number>();

  constructor(
    readonly name: string,
    readonly key: string,
  ) {}

  get size(): number {
    return this.#rows.size + this.#generated.count - this.#overtaken.size;
  }

  keyOf(row: Row): string {
    const key = row[this.key];
    if (typeof key !== 'string') throw new Error(`A row of ${this.name} has no key`);
    return key;
  }

  get(key: unknown): Row | undefined {
    if (typeof key !== 'string') return undefined;
    return this.#rows.get(key) ?? this.#generatedRow(this.#generated.indexOf(key));
  }

  *rows(): Generator<Row> {
    yield* this.#rows.values();
    yield* this.#generatedFrom(0);
  }

  *rowsOfUser(userId: unknown): Generator<Row> {
    for (const row of this.#rows.values()) if (row.user_id === userId) yield row;
    for (const index of this.#generated.indexesOfUser(userId)) {
      if (!this.#overtaken.has(index)) yield this.#generated.at(index);
    }
  }

  /** Puts generated rows below those that are stored. */
  generate(rows: GeneratedRows): void {
    this.#generated = rows;
  }

  put(row: Row): void {
    const key = this.keyOf(row);
    const last = this.#byStamp.at(-1);
    if (last && row.updated_at < last.updated_at) this.#sorted = false;
    this.#overtake(key);
    this.#rows.set(key, row);
    this.#byStamp.push(row);
  }

  remove(key: string): void {
    this.#overtake(key);
    this.#rows.delete(key);
  }

  /** The latest stamp of the table, deleted rows included. */
  latest(): Instant | null {
    const stored = this.#inOrder().findLast((row) => this.#isCurrent(row));
    const generated = this.#generatedRow(this.#generated.count - 1);
    const stamps = [stored, generated].flatMap((row) => row?.updated_at ?? []);
    return stamps.sort().at(-1) ?? null;
  }

  /** The rows with a stamp strictly after the instant, in the order of their stamps. */
  *after(instant: Instant): Generator<Row> {
    const { count } = this.#generated;
    const first = firstAfter(count, (index) => this.#generated.at(index).updated_at, instant);
    const generated = this.#generatedFrom(first);
    let next = generated.next();
    for (const row of this.#storedAfter(instant)) {
      while (!next.done && next.value.updated_at <= row.updated_at) {
        yield next.value;
        next = generated.next();
      }
      yield row;
    }
    if (!next.done) yield next.value;
    yield* generated;
  }

  *#storedAfter(instant: Instant): Generator<Row> {
    const rows = this.#inOrder();
    const first = firstAfter(rows.length, (index) => rows[index]?.updated_at ?? '', instant);
    for (let at = first; at < rows.length; at += 1) {
      const row = rows[at];
      if (row && this.#isCurrent(row)) yield row;
    }
  }

  *#generatedFrom(first: number): Generator<Row> {
    for (let index = first; index < this.#generated.count; index += 1) {
      if (!this.#overtaken.has(index)) yield this.#generated.at(index);
    }
  }

  #generatedRow(index: number): Row | undefined {
    return index < 0 || this.#overtaken.has(index) ? undefined : this.#generated.at(index);
  }

  #overtake(key: string): void {
    const index = this.#generated.indexOf(key);
    if (index >= 0) this.#overtaken.add(index);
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

/** Of a rising sequence of stamps the index of the first one after the instant, by halving. */
function firstAfter(count: number, stampAt: (index: number) => Instant, instant: Instant): number {
  let [low, high] = [0, count];
  while (low < high) {
    const middle = (low + high) >>> 1;
    if (stampAt(middle) <= instant) low = middle + 1;
    else high = middle;
  }
  return low;
}
