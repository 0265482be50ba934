import { compareText } from '@shared/core/compare-text';
import { textOrNull, type UnknownRecord } from '@shared/core/guards';
import { HUMAN_SOURCE_TYPES } from '@shared/metrics/active-sources';
import { feedOf } from '@shared/sdk/schema/references';
import { isTableName, type TableName } from '@shared/sdk/schema/tables';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import type { Where } from '../../persistence/reader/query';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { tablePullGeneration } from '../../sdk/offline/pull-generation';
import { assertIdentity, signedInIdentity } from '../identity';
import type { FreshTable } from './read-session';

/** What the mirror holds once it has what the server received until now: a change is made to these rows. */
export async function freshTable(
  table: string,
  includeDeleted = false,
  where: Where<TableName> = {},
): Promise<FreshTable> {
  const identity = signedInIdentity();
  const feed = feedOf(table);
  await mainSdkService.getTableClient(feed).checkPermission('view');
  let begun: number;
  // A download that is cancelled, since the table has to be fetched anew, ends halfway.
  do {
    begun = tablePullGeneration(feed);
    await mainSdkService.getOfflineRepo(feed).pullFromServer();
    assertIdentity(identity);
  } while (begun !== tablePullGeneration(feed));
  // What devices measure may be withheld, and is read day by day.
  const isWanted = ({ source_type }: UnknownRecord) =>
    table !== 'metric_entries' || HUMAN_SOURCE_TYPES.includes(String(source_type ?? 'manual'));
  const rows: UnknownRecord[] = [];
  const selection = { includeDeleted, where };
  for await (const slice of isTableName(table) ? mirrorReader.scan(table, selection) : [])
    rows.push(...slice.filter(isWanted));
  rows.sort((a, b) => compareText(textOrNull(a.updated_at), textOrNull(b.updated_at)));
  return { rows, complete: true };
}
