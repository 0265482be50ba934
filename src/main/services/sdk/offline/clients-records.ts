import { tableConfigs } from '@shared/sdk/generated/tables';
import { mostPermissiveRole, PermissionChecker } from '@shared/sdk/permission-checker';
import { RECORDS_FETCHED_MARK } from '../../persistence/reader/mirror-reader';
import type { MirrorRow } from '../../persistence/sdk-storage';
import { isPassing } from './failures';
import type { TableCore } from './table-core';

/** By which a client's days are judged. */
export const CLIENT_RECORDS: ReadonlySet<string> = new Set([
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
  const isPartial = (name: string) => PermissionChecker.hasRowFilter(name, role);
  const isKnown = ({ id }: MirrorRow) => store.getRawRowById(table, String(id)) !== null;
  if (table !== CONTRACTS || !isPartial(table) || rows.every(isKnown)) return;
  if (!store.getSyncCursor(RECORDS_FETCHED_MARK)) return;
  const pulls = tableConfigs
    .filter((each) => each.fullMirror && each.table !== table && isPartial(each.table))
    .map(async ({ table: name }) => {
      try {
        await account.getOfflineRepo(name).pullFromServer();
      } catch (error) {
        // Trouble with other tables, or of weeks, must not hide a client.
        if (CLIENT_RECORDS.has(name) && isPassing(error)) throw error;
      }
    });
  await Promise.all(pulls);
}
