/*
 * Computes measurement rows on demand from their index, so that a huge table need not be held in
 * memory. The index fixes the time, the dice and the id; indexOf() reads it back from the id,
 * while indexesOfUser() repeats the choice of client for all rows.
 */
import type { GeneratedRows, Row } from '../tables/stored-table';
import type { People } from './demo-data';
import { diceOf, pick, type Seed } from './seed';
import { TYPED } from './series';

const DAYS = 365;
const PREFIX = '00000000-0000-4000-8000-';

/** Measurements of a whole year, evenly spread, for tests of speed. */
export class MassOfMeasurements implements GeneratedRows {
  readonly #perDay: number;
  /**
   * Built at the first question about a user, as it takes a pass over all rows.
   */
  #byUser: ReadonlyMap<unknown, readonly number[]> | undefined;

  constructor(
    private readonly seed: Seed,
    private readonly people: People,
    readonly count: number,
  ) {
    this.#perDay = Math.ceil(count / DAYS);
  }

  at(index: number): Row {
    // With a count of 100,000, #perDay is 274: index 137 falls on day -365 at minute 450 after
    // six, index 274 opens day -364.
    const day = Math.floor(index / this.#perDay) - DAYS;
    const minute = Math.floor(((index % this.#perDay) / this.#perDay) * 900);
    const at = this.seed.instant(day, 6, minute);
    const dice = diceOf(index);
    // Must stay the first throw, or indexesOfUser() would name other people's rows.
    const client = pick(dice, this.people.clients);
    const { id: user_id } = client;
    const { key, unit, value } = pick(dice, TYPED);
    return {
      id: PREFIX + index.toString(16).padStart(12, '0'),
      user_id,
      company_id: this.people.companyId,
      metric_key: key,
      value_number: value(dice, day, client),
      unit,
      source_type: 'manual',
      measured_at: at,
      created_by: user_id,
      created_at: at,
      updated_at: at,
      deleted_at: null,
      sync_version: 1,
    };
  }

  indexesOfUser(userId: unknown): readonly number[] {
    this.#byUser ??= this.#groupByUser();
    return this.#byUser.get(userId) ?? [];
  }

  indexOf(key: string): number {
    if (!key.startsWith(PREFIX)) return -1;
    const index = Number.parseInt(key.slice(PREFIX.length), 16);
    // An unreadable number is NaN, fails this comparison and gives -1 too.
    return index < this.count ? index : -1;
  }

  /** The first throw of a row's dice picks its client. */
  #groupByUser(): Map<unknown, number[]> {
    const { clients } = this.people;
    const byUser = new Map<unknown, number[]>(clients.map(({ id }) => [id, []]));
    for (let index = 0; index < this.count; index += 1) {
      byUser.get(pick(diceOf(index), clients).id)?.push(index);
    }
    return byUser;
  }
}
