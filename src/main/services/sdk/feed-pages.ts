import { asRecord, textOrNull, type UnknownRecord } from '@shared/core/guards';
import { logger } from '../../logger';
import { callEndpoint, type Endpoint, recordsOf, unexpectedResponse } from './call-endpoint';

interface FeedOptions {
  readonly limit: number;
  readonly maxPages: number;
  /** Error messages for a feed that can't be read to its end. Without them it may just end. */
  readonly failures?: Readonly<Record<'malformed' | 'stuck' | 'endless', string>>;
}

/** The pages of a sync feed that is read outside the mirror. Deleted rows are not filtered out. */
export async function* feedPages<Row extends object = UnknownRecord>(
  feed: Endpoint,
  { limit, maxPages, failures }: FeedOptions,
): AsyncGenerator<Row[], void> {
  const seen = new Set<string>();
  let cursor: string | undefined;
  for (let count = 0; count < maxPages; count++) {
    const page = asRecord(await callEndpoint(feed, { query: { limit, cursor } }));
    // It must not pass for a feed without rows.
    if (!Array.isArray(page.data))
      throw failures ? new Error(failures.malformed) : unexpectedResponse();
    yield recordsOf<Row>(page.data);
    if (!page.has_more) return;
    const next = textOrNull(page.cursor);
    if (!next || seen.has(next)) {
      if (failures) throw new Error(failures.stuck);
      return;
    }
    seen.add(next);
    cursor = next;
  }
  if (failures) throw new Error(failures.endless);
  logger.warn(`[Feed] Stopped after ${maxPages} pages:`, feed);
}
