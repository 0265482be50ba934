/*
 * Cuts a list into pages, limited by number and by bytes, and issues a signed cursor for the next
 * one. Nothing is stored between calls: the cursor itself carries the offset, a digest of the data
 * and a digest of the request. `page` computes both digests anew each time and compares them, so a
 * changed list ends the sequence instead of skipping or repeating rows.
 */
import { createHmac, timingSafeEqual } from 'node:crypto';
import { requireAi } from '@shared/ai/ai-error';
import type { AiClientContext } from '@shared/ai/records';
import { isRecord, parseJson, type UnknownRecord } from '@shared/core/guards';
import { hash } from '../digests';
import { inTurns } from './in-turns';
import type { Selection } from './select-records';

const DEFAULT_LIMIT = 50;
/**
 * Counts the JSON of the items alone, without the commas between them or the coverage.
 */
const MAX_PAGE_BYTES = 100_000;

export interface ReadArguments extends Selection {
  readonly cursor?: string | undefined;
  readonly limit?: number | undefined;
}

export interface PageRequest {
  readonly args: ReadArguments;
  readonly ctx: Pick<AiClientContext, 'id' | 'scopeRevision'>;
  /** Names the list, so that a cursor of one list is not mistaken for another. */
  readonly key: string;
  /**
   * Has to stay the same from one page to the next, or the cursor is refused as not genuine.
   */
  readonly cursorKey: Buffer;
}

/** Whatever else was asked for belongs to the list. */
const bindingOf = ({ args: { cursor: _, limit: __, ...asked }, ctx, key }: PageRequest) =>
  hash({ context: ctx.id, revision: ctx.scopeRevision, key, asked });

/**
 * Digests each slice and then the list of digests, which leaves pauses in a long list. The order
 * of rows counts, so the same rows sorted differently make a cursor outdated.
 */
async function stampOf(list: readonly unknown[]): Promise<string> {
  const digests: string[] = [];
  for await (const slice of inTurns(list)) digests.push(hash(slice));
  return hash(digests);
}

/**
 * Base64url contains no dot, so the first dot ends the body.
 */
const signed = (body: string, cursorKey: Buffer) =>
  `${body}.${createHmac('sha256', cursorKey).update(body).digest('base64url')}`;

/**
 * Signs the body again and compares the whole cursor, so anything appended is refused too.
 */
function openCursor(cursor: string, cursorKey: Buffer): UnknownRecord {
  const [body = ''] = cursor.split('.');
  const [given, expected] = [Buffer.from(cursor), Buffer.from(signed(body, cursorKey))];
  // `timingSafeEqual` throws if the lengths differ, hence the comparison of lengths before it.
  const isGenuine = given.length === expected.length && timingSafeEqual(given, expected);
  // The body is parsed only once the signature matches. Otherwise `content` is false, which is no
  // record.
  const content = isGenuine && parseJson(Buffer.from(body, 'base64url').toString());
  requireAi(isRecord(content), 'cursor_expired', 'Ungültige Fortsetzung.');
  return content;
}

/**
 * One page of a list. Its cursor holds only for the same context, arguments and data. `toItem` is
 * called for this page alone, so a large list uses up no references.
 */
export async function page<T>(
  list: readonly T[],
  request: PageRequest,
  toItem: (entry: T) => unknown = (entry) => entry,
) {
  const { cursor, limit = DEFAULT_LIMIT } = request.args;
  const position = { offset: 0, stamp: await stampOf(list), binding: bindingOf(request) };
  // Only a missing cursor starts at the beginning. An empty text is checked like any other and
  // refused, so a faulty call doesn't silently get the first page again.
  const { offset, stamp, binding } =
    cursor === undefined ? position : openCursor(cursor, request.cursorKey);
  requireAi(
    stamp === position.stamp && binding === position.binding && typeof offset === 'number',
    'cursor_expired',
    'Der Datenstand hat sich geändert. Starte die Abfrage erneut.',
  );

  const items: unknown[] = [];
  let bytes = 0;
  for (const entry of list.slice(offset, offset + limit)) {
    const item = toItem(entry);
    const size = Buffer.byteLength(JSON.stringify(item));
    // An item above the budget would leave its page empty and the offset unchanged, and the caller
    // would ask for it forever.
    requireAi(
      size <= MAX_PAGE_BYTES,
      'unsupported',
      'Dieser Datensatz überschreitet die Antwortgrenze. Lies seine Anhänge separat.',
    );
    bytes += size;
    // The item that breaks the budget is not returned here but opens the next page, where `toItem`
    // is called for it again.
    if (bytes > MAX_PAGE_BYTES) break;
    items.push(item);
  }

  // Advances by what was returned, not by `limit`: with a limit of 50 and room for 16 of 20 items,
  // the next page starts at 16.
  const next = { ...position, offset: offset + items.length };
  const has_more = next.offset < list.length;
  const body = Buffer.from(JSON.stringify(next)).toString('base64url');
  return {
    items,
    coverage: {
      returned_count: items.length,
      total_count: list.length,
      has_more,
      ...(has_more && { next_cursor: signed(body, request.cursorKey) }),
      truncated: false,
      availability: 'partial',
    },
  };
}
