import { AiError, requireAi } from '@shared/ai/ai-error';
import { compareText } from '@shared/core/compare-text';
import { isRecord, textOrNull, type UnknownRecord } from '@shared/core/guards';
import { jsonList } from '@shared/core/json-column';
import { DAILY_MIRROR_SOURCES } from '@shared/metrics/daily-mirror';
import { isTableName, type TableName } from '@shared/sdk/generated/tables';
import { healthErasureState } from '../../persistence/health/erasure-state';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { isLater } from '../../persistence/store/instants';
import { rowKeyFor } from '../../persistence/store/rows';
import { mainSdkService } from '../../sdk/main-sdk-service';
import type { SyncOptions } from '../../sdk/sync-options';
import { InvalidSyncPageError } from '../../sdk/table-client';
import { aiIdentity, assertIdentity } from '../identity';
import type { FreshTable } from './read-session';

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

/** Reads past the mirror, so health consent is applied here. */
async function sentRows(table: string) {
  const identity = aiIdentity();
  // By key: a row that changes during the query comes again on a later page.
  const rows = new Map<unknown, UnknownRecord>();
  let cursor: string | undefined;
  for (let count = 0; count < MAX_PAGES; count++) {
    const page = await pullPage(table, {
      limit: PAGE_SIZE,
      // Without them, the mirror's version of a row that was deleted elsewhere would count as unsent.
      includeSoftDeleted: true,
      ...(cursor && { cursor }),
    });
    assertIdentity(identity);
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

/** What the mirror has in a newer version, or alone, in the order of the server's own rows. */
async function newerRows(table: TableName, sent: ReadonlyMap<unknown, UnknownRecord>) {
  const newer: UnknownRecord[] = [];
  // The mirror makes one reading a day of what sensors measure.
  const where = table === 'metric_entries' && { source_type: { notIn: DAILY_MIRROR_SOURCES } };
  const selection = { includeDeleted: true, ...(where && { where }) };
  for await (const rows of mirrorReader.scan(table, selection))
    for (const row of rows) {
      const known = sent.get(rowKeyFor(table, row));
      if (!known || isLater(row.updated_at, known.updated_at)) newer.push(row);
    }
  return newer.sort((a, b) => compareText(textOrNull(a.updated_at), textOrNull(b.updated_at)));
}

const withoutDeleted = (rows: ReadonlyMap<unknown, UnknownRecord>, includeDeleted: boolean) =>
  [...rows.values()].filter((row) => includeDeleted || !row.deleted_at);

export async function serverTable(table: string, includeDeleted = false): Promise<FreshTable> {
  const { rows, complete } = await sentRows(table);
  return { rows: withoutDeleted(rows, includeDeleted), complete };
}

/**
 * The server holds its youngest rows back as a whole, and has not yet got what is being saved: what it
 * lacks comes from the mirror.
 */
export async function freshTable(table: string, includeDeleted = false): Promise<FreshTable> {
  if (table === 'kb_modules') return freshModules();
  const { rows, complete } = await sentRows(table);
  for (const row of complete && isTableName(table) ? await newerRows(table, rows) : []) {
    const id = rowKeyFor(table, row);
    rows.delete(id);
    rows.set(id, row);
  }
  return { rows: withoutDeleted(rows, includeDeleted), complete };
}
