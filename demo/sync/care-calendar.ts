import type { TableName } from '@shared/sdk/schema/tables';
import { todayLocalKey } from '@shared/text/format-date';
import { type Instant, instantOf } from '../clock';
import type { Commit, Database } from '../tables/database';
import { isCovering, type Relations } from '../tables/relations';
import type { Row } from '../tables/stored-table';

const hasBegun = ({ start_date }: Row, at: Instant): boolean =>
  String(start_date) <= todayLocalKey(new Date(at));

/** Substitutions and renewals change a client's trainers with the clock, which no write reports. */
export class CareCalendar {
  #seen: Instant;

  /** What began or ended after `since`, while no server ran, is reported at the first look. */
  constructor(
    private readonly database: Database,
    private readonly relations: Relations,
    since: Date,
    private readonly turned: (rows: readonly Pick<Commit, 'table' | 'row'>[]) => void,
  ) {
    this.#seen = instantOf(since);
  }

  look(): void {
    const [before, now] = [this.#seen, this.database.clock.instant()];
    this.#seen = now;
    const turnedIn = (table: TableName, holds: typeof hasBegun) =>
      this.database
        .find(table, (row) => holds(row, before) !== holds(row, now))
        .map((row) => ({ table, row }));
    const turned = [
      ...turnedIn('trainer_substitutions', isCovering),
      ...turnedIn('client_contracts', hasBegun),
    ];
    if (turned.length === 0) return;
    this.relations.forget();
    this.turned(turned);
  }
}
