import { isRecord, type UnknownRecord } from '@shared/core/guards';

/** Far below the limit: on a busy machine a slice takes several times as long as the last one. */
const TARGET_MS = 6;
/** These count a row's embedded children too. */
const FIRST_ROWS = 100;
const FEWEST_ROWS = 20;
/** Rows that were cheap so far may be followed by expensive ones. */
const MOST_ROWS = 400;
const NESTING = 2;

/** A session brings its exercises and their sets along, each of which is stored as a row. */
function weightOf(row: UnknownRecord, depth = 0): number {
  let weight = 1;
  for (const column in row) {
    const value = row[column];
    if (!Array.isArray(value)) continue;
    for (const child of value)
      if (isRecord(child) && depth < NESTING) weight += weightOf(child, depth + 1);
  }
  return weight;
}

/**
 * How many pulled rows to store in one go without keeping the windows waiting. Measured, because
 * a row's cost grows with its table's indexes and the size of the mirror.
 */
export class SliceSize {
  #rows = FIRST_ROWS;
  #taken = 0;

  /** Removes the next slice from `waiting`. */
  take<Row extends UnknownRecord>(waiting: Row[]): Row[] {
    let count = 0;
    this.#taken = 0;
    for (const row of waiting) {
      if (this.#taken >= this.#rows) break;
      this.#taken += weightOf(row);
      count += 1;
    }
    return waiting.splice(0, count);
  }

  /** How long the last slice took. The size grows by steps, since one cheap slice may be luck. */
  note(elapsedMs: number): void {
    // A page's last few rows mostly measure the commit.
    if (this.#taken < this.#rows / 2) return;
    const fitting = Math.floor((this.#taken * TARGET_MS) / Math.max(elapsedMs, 1));
    this.#rows = Math.max(FEWEST_ROWS, Math.min(fitting, this.#rows * 2, MOST_ROWS));
  }
}
