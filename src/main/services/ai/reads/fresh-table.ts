import { AiError, requireAi } from '@shared/ai/ai-error';
import { compareText } from '@shared/core/compare-text';
import { isRecord, textOrNull, type UnknownRecord } from '@shared/core/guards';
import { jsonList } from '@shared/core/json-column';
import { HUMAN_SOURCE_TYPES } from '@shared/metrics/active-sources';
import { isTableName, type TableName } from '@shared/sdk/generated/tables';
import { healthErasureState } from '../../persistence/health/erasure-state';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import type { Where } from '../../persistence/reader/query';
import { sdkStorage } from '../../persistence/sdk-storage';
import { isLater } from '../../persistence/store/instants';
import { rowKeyFor } from '../../persistence/store/rows';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { SENSOR_MIRROR_SYNC_OPTIONS, type SyncOptions } from '../../sdk/sync-options';
import { InvalidSyncPageError } from '../../sdk/table-client';
import { aiIdentity, assertIdentity } from '../identity';
import { filterInTurns, sortInTurns } from './in-turns';
import type { FreshTable } from './read-session';

const READINGS = 'metric_entries';
const PAGE_SIZE = 500;
const MAX_PAGES = 100;
export const MAX_TABLE_ROWS = PAGE_SIZE * MAX_PAGES;

const pullPage = (table: string, options: SyncOptions) =>
  mainSdkService
    .withAuthRetry(`AI read of ${table}`, () => mainSdkService.getTableClient(table).sync(options))
    .catch((error) => {
      if (!(error instanceof InvalidSyncPageError)) throw error;
      throw new AiError('source_unavailable', 'Die Quelle hat kein gültiges Ergebnis geliefert.');
    });

/** Modules have no feed; they arrive inside their courses. */
async function freshModules(): Promise<FreshTable> {
  const { rows, complete } = await freshTable('kb_courses');
  return { rows: rows.flatMap(({ modules }) => jsonList(modules).filter(isRecord)), complete };
}

/** By key: a row that changes during the query comes again on a later page. */
async function sentRows(table: string, since: string | undefined) {
  const identity = aiIdentity();
  const rows = new Map<unknown, UnknownRecord>();
  let cursor = since;
  for (let count = 0; count < MAX_PAGES; count++) {
    const page = await pullPage(table, {
      limit: PAGE_SIZE,
      // Without them, the mirror's version of a row that was deleted elsewhere would still count.
      includeSoftDeleted: true,
      ...(table === READINGS && SENSOR_MIRROR_SYNC_OPTIONS),
      ...(cursor && { cursor }),
    });
    assertIdentity(identity);
    // Read past the mirror, which would apply health consent.
    const admit = healthErasureState.admitBatch(identity.actorId);
    for (const sent of page.data) {
      const row = admit(table, sent);
      if (row) rows.set(rowKeyFor(table, row) ?? row, row);
    }
    if (!page.has_more) return { rows, complete: true };
    requireAi(
      page.next_cursor && page.next_cursor !== cursor,
      'source_unavailable',
      'Die Quelle bietet keine sichere Fortsetzung.',
    );
    cursor = page.next_cursor;
  }
  return { rows, complete: false };
}

/** What the mirror holds, and what the server has received since the last pull. */
export async function freshTable(
  table: string,
  includeDeleted = false,
  where: Where<TableName> = {},
): Promise<FreshTable> {
  if (table === 'kb_modules') return freshModules();
  const { rows, complete } = await sentRows(table, sdkStorage.getSyncCursor(table) ?? undefined);
  const selection = { includeDeleted: true, where };
  for await (const slice of isTableName(table) ? mirrorReader.scan(table, selection) : [])
    for (const row of slice) {
      const id = rowKeyFor(table, row);
      const sent = rows.get(id);
      if (!sent || isLater(row.updated_at, sent.updated_at)) rows.set(id, row);
    }
  const isWanted = ({ deleted_at, source_type }: UnknownRecord) =>
    (includeDeleted || !deleted_at) &&
    // What devices measure may be withheld, and is read day by day.
    (table !== READINGS || HUMAN_SOURCE_TYPES.includes(String(source_type ?? 'manual')));
  const wanted = await sortInTurns(await filterInTurns([...rows.values()], isWanted), (a, b) =>
    compareText(textOrNull(a.updated_at), textOrNull(b.updated_at)),
  );
  return { rows: wanted, complete };
}
