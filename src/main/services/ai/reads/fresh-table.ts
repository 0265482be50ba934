import { AiError, requireAi } from '@shared/ai/ai-error';
import { compareText } from '@shared/core/compare-text';
import { isRecord, textOrNull, type UnknownRecord } from '@shared/core/guards';
import { jsonList } from '@shared/core/json-column';
import { DAILY_MIRROR_SOURCES } from '@shared/metrics/daily-mirror';
import { isTableName } from '@shared/sdk/generated/tables';
import { healthErasureState } from '../../persistence/health/erasure-state';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { mainSdkService } from '../../sdk/main-sdk-service';
import type { SyncOptions } from '../../sdk/sync-options';
import { InvalidSyncPageError } from '../../sdk/table-client';
import { key } from '../digests';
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

/**
 * The server holds its youngest rows back as a whole, so what has just been edited is absent there and
 * comes from the mirror.
 */
export async function freshTable(table: string, includeDeleted = false): Promise<FreshTable> {
  if (table === 'kb_modules') return freshModules();
  const sent = await serverTable(table, includeDeleted);
  if (!sent.complete || !isTableName(table)) return sent;
  const known = new Set(sent.rows.map(key));
  const heldBack: UnknownRecord[] = [];
  // The mirror makes one reading a day of what sensors measure.
  const where = table === 'metric_entries' && { source_type: { notIn: DAILY_MIRROR_SOURCES } };
  for await (const rows of mirrorReader.scan(table, { includeDeleted, ...(where && { where }) }))
    heldBack.push(...rows.filter((row) => !known.has(key(row))));
  // In the order of the server's own rows.
  heldBack.sort((a, b) => compareText(textOrNull(a.updated_at), textOrNull(b.updated_at)));
  return { ...sent, rows: [...sent.rows, ...heldBack] };
}

/** Reads past the mirror, so health consent is applied here. */
export async function serverTable(table: string, includeDeleted = false): Promise<FreshTable> {
  const identity = aiIdentity();
  // By key: a row that changes during the query comes again on a later page.
  const rows = new Map<unknown, UnknownRecord>();
  let cursor: string | undefined;
  for (let count = 0; count < MAX_PAGES; count++) {
    const page = await pullPage(table, {
      limit: PAGE_SIZE,
      includeSoftDeleted: includeDeleted,
      ...(cursor && { cursor }),
    });
    assertIdentity(identity);
    const admit = healthErasureState.admitBatch(identity.actorId);
    for (const sent of page.data) {
      const row = includeDeleted || !sent.deleted_at ? admit(table, sent) : null;
      if (row) rows.set(row.id ?? row, row);
    }
    if (!page.has_more) return { rows: [...rows.values()], complete: true };
    requireAi(
      page.next_cursor && page.next_cursor !== cursor,
      'source_unavailable',
      'Die Quelle bietet keine sichere Fortsetzung.',
    );
    cursor = page.next_cursor;
  }
  return { rows: [...rows.values()], complete: false };
}
