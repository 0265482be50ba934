import { isDeepStrictEqual } from 'node:util';
import type { UnknownRecord } from '@shared/core/guards';
import { concernsValues } from '@shared/health/health-redaction';
import { derivedHealthTables } from '@shared/health/health-tables';
import type { TableName } from '@shared/sdk/schema/tables';
import type { AddRow } from '../data/demo-data';
import type { Seed } from '../data/seed';
import type { Commit, Database } from './database';
import type { Row } from './stored-table';

export interface RowSource {
  find(table: TableName, fits: (row: Row) => boolean): readonly Row[];
  /** A deleted row, too. */
  get(table: TableName, key: unknown): Row | undefined;
}

/** Rows that the server works out of others, such as the totals of a client's week. */
export interface DerivedRows {
  readonly table: TableName;
  /** What the rows are worked out of. */
  readonly from: readonly TableName[];
  /** The columns that tell one row from another, beside its user. */
  readonly keys: readonly string[];
  /** All rows of the users whose own rows are wanted. */
  derive(source: RowSource, isWanted: (row: Row) => boolean): readonly UnknownRecord[];
}

const CONSENTS: TableName = 'health_data_consent';

/** A figure that may come from any health data is gone once its client withdraws some of them. */
function withConsent({ table, from, keys, derive }: DerivedRows): DerivedRows {
  if (!derivedHealthTables.has(table)) return { table, from, keys, derive };
  return {
    table,
    from: [...from, CONSENTS],
    keys,
    derive(source, isWanted) {
      const withdrawn = source.find(
        CONSENTS,
        ({ revoked_at, category }) => Boolean(revoked_at) && concernsValues(String(category)),
      );
      const without = new Set(withdrawn.map(({ user_id }) => user_id));
      return derive(source, (row) => !without.has(row.user_id) && isWanted(row));
    },
  };
}

/** The derived rows of the demo's first data, under ids that are the same after a restart. */
export function seedDerived(
  all: readonly DerivedRows[],
  source: RowSource,
  seed: Seed,
  add: AddRow,
): void {
  for (const { table, keys, derive } of all.map(withConsent)) {
    for (const row of derive(source, () => true)) {
      const id = seed.id(table, ...['user_id', ...keys].map((column) => String(row[column])));
      add(table, { id, ...row }, seed.instant(0, 3));
    }
  }
}

/** Brings the derived rows of everybody whose rows have changed up to date. */
export function followSources(
  all: readonly DerivedRows[],
  database: Database,
  commits: readonly Commit[],
): void {
  for (const { table, from, keys, derive } of all.map(withConsent)) {
    const users = new Set(
      commits.flatMap((commit) => (from.includes(commit.table) ? commit.row.user_id : [])),
    );
    if (users.size === 0) continue;
    const isWanted = ({ user_id }: Row) => users.has(user_id);
    const keyOf = (row: UnknownRecord) => ['user_id', ...keys].map((key) => row[key]).join();
    const outdated = new Map(database.find(table, isWanted).map((row) => [keyOf(row), row]));
    for (const row of derive(database, isWanted)) {
      const stored = outdated.get(keyOf(row));
      outdated.delete(keyOf(row));
      const isCurrent = Object.entries(row).every(([column, value]) =>
        isDeepStrictEqual(stored?.[column], value),
      );
      if (!isCurrent) database.write(table, { ...(stored && { id: stored.id }), ...row });
    }
    for (const { id } of outdated.values()) database.delete(table, String(id));
  }
}
