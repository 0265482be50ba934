/*
 * Finds the row a reference points to and fails with `not_found` when it is gone or out of reach.
 * Catalogue tables get an access check here, while other rows are searched in the domain's dataset
 * without passing through `shownRecords`.
 */
import { requireAi } from '@shared/ai/ai-error';
import type { AiRecordReference } from '@shared/ai/records';
import { key } from '../digests';
import { CATALOG_PREFIX } from '../references';
import { catalogRecord, isAccessible } from './catalog';
import type { AiReadSession, AiRecord } from './read-session';

/** The row behind a reference, as the server has it now. */
export async function resolveRef(
  { domain, table, rowId }: Pick<AiRecordReference, 'domain' | 'table' | 'rowId'>,
  reads: AiReadSession,
): Promise<AiRecord> {
  if (table.startsWith(CATALOG_PREFIX)) {
    // A table `catalog:x` is looked up, checked and returned as plain `x`.
    const name = table.slice(CATALOG_PREFIX.length);
    const record = { table: name, row: await catalogRecord(reads, name, rowId) };
    requireAi(isAccessible(record, reads.context), 'not_found', 'Katalogreferenz nicht verfügbar.');
    return record;
  }
  const { records } = await reads.dataset(domain);
  const record = records.find((each) => each.table === table && key(each.row) === rowId);
  requireAi(record, 'not_found', 'Referenz nicht mehr verfügbar.');
  return record;
}
