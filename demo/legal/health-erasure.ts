/*
 * Erases one person's health rows of one scope and returns the record of it. Tables whose rows
 * must all be kept are skipped.
 */
import { randomUUID } from 'node:crypto';
import { keepsEveryRow } from '@shared/health/health-redaction';
import { healthScopesForRow, personalHealthRow } from '@shared/health/health-scopes';
import { serverTables } from '@shared/sdk/schema/tables';
import type { ServerParts } from '../route-family';
import type { Erasure } from './legal-register';

/** Removes a person's own health data of one kind, and returns what was removed. */
export function eraseHealthData(
  { database, epochs }: Pick<ServerParts, 'database' | 'epochs'>,
  userId: string,
  scope: string,
  cutoff_at: string,
): Erasure {
  // Collected in full before anything is removed, since the returned record lists each table and
  // id.
  const items = serverTables
    .filter((table) => !keepsEveryRow(table))
    .flatMap((table) =>
      database
        .find(
          table,
          (row) =>
            personalHealthRow(table, row, userId) && healthScopesForRow(table, row).includes(scope),
        )
        .map((row) => ({ table, id: String(row.id) })),
    );
  for (const { table, id } of items) database.remove(table, id);
  // Raised for this person and scope only after the rows are gone, even when none were found.
  epochs.raise(userId, scope);
  return { id: randomUUID(), scope, status: 'completed', cutoff_at, items };
}
