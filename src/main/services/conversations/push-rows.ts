import type { TableName } from '@shared/sdk/schema/tables';
import { mainSdkService } from '../sdk/main-sdk-service';
import type { OutgoingChanges } from '../sdk/mutations';

/** Pushes past the outbox. Returns the rows as the server stored them; null if it refused any. */
export async function pushRows(
  table: TableName,
  changes: OutgoingChanges,
): Promise<unknown[] | null> {
  const { success, failures, data } = await mainSdkService.withAuthRetry(`Push of ${table}`, () =>
    mainSdkService.getTableClient(table).pushChanges(changes),
  );
  return success === false || failures?.length ? null : [data ?? []].flat();
}
