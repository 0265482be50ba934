import { asRecord, textOrNull, type UnknownRecord } from '@shared/core/guards';
import { logger } from '../../logger';
import { callEndpoint, type Endpoint, recordsOf } from './call-endpoint';

/** The pages of a sync feed that is read outside the mirror. Deleted rows are not filtered out. */
export async function* feedPages<Row extends object = UnknownRecord>(
  feed: Endpoint,
  { limit, maxPages }: { readonly limit: number; readonly maxPages: number },
): AsyncGenerator<Row[], void> {
  let cursor: string | undefined;
  for (let count = 0; count < maxPages; count++) {
    const page = asRecord(await callEndpoint(feed, { query: { limit, cursor } }));
    yield recordsOf<Row>(page.data);
    const next = textOrNull(page.cursor);
    if (!page.has_more || !next || next === cursor) return;
    cursor = next;
  }
  logger.warn(`[Feed] Stopped after ${maxPages} pages:`, feed);
}
