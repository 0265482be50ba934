import { fingerprintRow, type MirrorRow, rowKeyFor, workoutRowStamp } from './rows';

export type Confirmation = readonly [key: string, text: string];

/**
 * Workout rows that the server has committed exactly as they are stored. An older copy that was
 * under way meanwhile, as inside its session, must not replace them.
 */
export class ConfirmedWorkoutRows {
  readonly #texts = new Map<string, string>();

  constructor(private readonly storedRow: (table: string, id: string) => MirrorRow | null) {}

  confirm(table: string, ids: readonly string[]): void {
    for (const id of ids) {
      const row = this.storedRow(table, id);
      if (row) this.#texts.set(`${table}:${id}`, fingerprintRow(row));
    }
  }

  /** The stored row when it is confirmed and `incoming` is an older copy of it. */
  newerThan(table: string, incoming: MirrorRow): MirrorRow | null {
    if (this.#texts.size === 0) return null;
    const id = rowKeyFor(table, incoming);
    const confirmed = this.#texts.get(`${table}:${id}`);
    if (id === null || confirmed === undefined) return null;
    const stored = this.storedRow(table, id);
    if (!stored || fingerprintRow(stored) !== confirmed) return null;
    const ahead = workoutRowStamp(stored) - workoutRowStamp(incoming);
    const deletedSince = Boolean(stored.deleted_at) && !incoming.deleted_at;
    return ahead > 0n || (ahead === 0n && deletedSince) ? stored : null;
  }

  /** For a row that changes. Returns what `restore` needs if the change is rolled back. */
  release(table: string, id: string | null): Confirmation | null {
    const key = `${table}:${id}`;
    const text = this.#texts.get(key);
    if (text === undefined) return null;
    this.#texts.delete(key);
    return [key, text];
  }

  /** Always safe: an entry only counts while the stored text is the confirmed one. */
  restore(released: readonly Confirmation[]): void {
    for (const [key, text] of released.toReversed()) this.#texts.set(key, text);
  }

  forgetTable(table: string): void {
    for (const key of this.#texts.keys()) if (key.startsWith(`${table}:`)) this.#texts.delete(key);
  }

  clear(): void {
    this.#texts.clear();
  }
}
