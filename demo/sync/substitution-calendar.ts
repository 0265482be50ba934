import { type Instant, instantOf } from '../clock';
import type { Database } from '../tables/database';
import { isCovering, type Relations } from '../tables/relations';
import type { Row } from '../tables/stored-table';

/** Substitutions begin and end with the clock, which no write reports. */
export class SubstitutionCalendar {
  #seen: Instant;

  /** Those that began or ended after `since`, while no server ran, are reported at the first look. */
  constructor(
    private readonly database: Database,
    private readonly relations: Relations,
    since: Date,
    private readonly turned: (substitutions: readonly Row[]) => void,
  ) {
    this.#seen = instantOf(since);
  }

  look(): void {
    const [before, now] = [this.#seen, this.database.clock.instant()];
    this.#seen = now;
    const turned = this.database.find(
      'trainer_substitutions',
      (row) => isCovering(row, before) !== isCovering(row, now),
    );
    if (turned.length === 0) return;
    this.relations.forget();
    this.turned(turned);
  }
}
