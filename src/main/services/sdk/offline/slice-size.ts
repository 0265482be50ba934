const TARGET_MS = 15;
const FIRST_ROWS = 100;
const FEWEST_ROWS = 20;
/** Rows that were cheap so far may be followed by dear ones. */
const MOST_ROWS = 500;

/**
 * How many pulled rows to store in one go without keeping the windows waiting. Measured, because
 * a row's cost grows with its children, its table's indexes and the size of the mirror.
 */
export class SliceSize {
  #rows = FIRST_ROWS;

  get rows(): number {
    return this.#rows;
  }

  /** It grows by steps, since one cheap slice may be luck. */
  note(stored: number, elapsedMs: number): void {
    // A page's last few rows mostly measure the commit.
    if (stored < this.#rows / 2) return;
    const fitting = Math.floor((stored * TARGET_MS) / Math.max(elapsedMs, 1));
    this.#rows = Math.max(FEWEST_ROWS, Math.min(fitting, this.#rows * 2, MOST_ROWS));
  }
}
