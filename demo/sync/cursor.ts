import { type Instant, later, parseInstant } from '../clock';
import { badRequest } from '../http/refusal';
import type { Row } from '../tables/stored-table';

/** Where a pull has got to: all rows up to an instant, and how many there were on the way. */
export interface Cursor {
  readonly instant: Instant;
  readonly count: number;
}

const BEGINNING: Cursor = { instant: '', count: 0 };

export function readCursor(text: string | null): Cursor {
  if (!text) return BEGINNING;
  const [instant, count = ''] = text.split('|');
  const parsed = parseInstant(instant);
  if (!parsed || !/^\d+$/.test(count)) throw badRequest('Malformed cursor', { field: 'cursor' });
  return { instant: parsed, count: Number(count) };
}

export const writeCursor = ({ instant, count }: Cursor): string => `${instant}|${count}`;

export interface Page {
  readonly rows: readonly Row[];
  readonly hasMore: boolean;
  readonly end: Cursor;
}

export interface PageBounds {
  readonly limit: number;
  /** Rows younger than this are held back, since other writes of that time may be under way. */
  readonly until: Instant | null;
  readonly now: Instant;
}

/**
 * Takes one page from rows that come in the order of their stamps. A page ends only between two
 * different instants, since the next one goes on strictly after the last.
 */
export function takePage(
  rows: Iterable<Row>,
  from: Cursor,
  { limit, until, now }: PageBounds,
): Page {
  const page: Row[] = [];
  let hasMore = false;
  for (const row of rows) {
    if (until !== null && row.updated_at > until) break;
    if (page.length >= limit && row.updated_at !== page.at(-1)?.updated_at) {
      hasMore = true;
      break;
    }
    page.push(row);
  }
  const last = page.at(-1)?.updated_at ?? from.instant;
  const instant = hasMore ? last : later(last, until ?? now);
  return { rows: page, hasMore, end: { instant, count: from.count + page.length } };
}
