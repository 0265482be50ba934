import { mostPermissiveRole, PermissionChecker } from '@shared/sdk/permission-checker';
import { RECORDS_FETCHED_MARK } from '../../persistence/reader/mirror-reader';
import type { MirrorRow } from '../../persistence/sdk-storage';
import { isPassing } from './server/failures';
import type { TableCore } from './table-core';

/** By which a client's days are judged. */
export const CLIENT_RECORDS: ReadonlySet<string> = new Set([
  'day_overrides',
  'workout_sessions',
  'external_workouts',
  'nutrition_entries',
  'supplement_completions',
  'habit_completions',
  'survey_completions',
]);

/** A client comes into sight with the first row of this table. */
const CONTRACTS = 'client_contracts';

/**
 * Fetches what new clients have done before their contracts are stored: somebody who is taken over
 * from a colleague would seem to have done nothing. Leaders see all clients anyway.
 */
export async function fetchRecordsOfClients(
  { account, store, table }: TableCore,
  rows: readonly MirrorRow[],
): Promise<void> {
  const role = mostPermissiveRole(account.getUserRoles());
  const isPartial = PermissionChecker.hasRowFilter(table, role);
  const isKnown = ({ id }: MirrorRow) => store.getRawRowById(table, String(id)) !== null;
  if (table !== CONTRACTS || !isPartial || rows.every(isKnown)) return;
  if (!store.getSyncCursor(RECORDS_FETCHED_MARK)) return;
  const pulls = [...CLIENT_RECORDS].map(async (name) => {
    try {
      await account.getOfflineRepo(name).pullFromServer();
    } catch (error) {
      // Trouble of weeks must not hide a client.
      if (isPassing(error)) throw error;
    }
  });
  await Promise.all(pulls);
}
