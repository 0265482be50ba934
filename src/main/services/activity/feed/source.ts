import type { ActivityFeedRow } from '@shared/activity/activity-feed';
import type { Language } from '@shared/text/language';
import { type ClientFrame, secondOf } from '../client-frame';
import { inFeedOrder } from './cursor';

/** The events of one kind, in feed order. */
export type FeedSource = Generator<ActivityFeedRow, undefined>;

export interface RowContext extends ClientFrame {
  readonly language: Language;
}

/** Text bounds on a stored day or instant. A row without a value matches no bound. */
export interface Range {
  readonly gte: string;
  readonly lt: string;
}

export interface FeedRequest extends RowContext {
  readonly instants: Range;
  /** Both included; the first is empty when the range is open. */
  readonly firstDay: string;
  readonly lastDay: string;
  readonly chunkSize: number;
}

/** An exclusive upper bound that admits every text with this prefix. */
export const throughEndOf = (prefix: string): string => `${prefix}~`;

interface Chunks<Row> {
  /** Newest first by the sort column. Fewer than `limit` must mean that there are no more. */
  readonly read: (range: Range, limit?: number) => readonly Row[];
  readonly sortValue: (row: Row) => string | null | undefined;
  readonly toFeedRow: (row: Row, context: RowContext) => ActivityFeedRow | null;
}

/**
 * Reads a table backwards, a chunk at a time. Stored values of one second or day don't sort as the
 * feed does, and any number of rows may share one, so the tick on which a chunk ends is read whole.
 */
function* chunkedSource<Row>(
  request: FeedRequest,
  { read, sortValue, toFeedRow }: Chunks<Row>,
  { gte, lt }: Range,
  tickOf: (value: string) => string,
): FeedSource {
  const tick = (row: Row) => tickOf(sortValue(row) ?? '');
  const events = (rows: readonly Row[]) =>
    rows.flatMap((row) => toFeedRow(row, request) ?? []).sort(inFeedOrder);
  for (let below = lt; below > gte; ) {
    const rows = read({ gte, lt: below }, request.chunkSize);
    const last = rows[request.chunkSize - 1];
    if (!last) return void (yield* events(rows));
    below = tick(last);
    yield* events(rows.filter((row) => tick(row) !== below));
    yield* events(
      read({ gte: below, lt: throughEndOf(below) }).filter((row) => tick(row) === below),
    );
  }
}

export const timedSource = <Row>(request: FeedRequest, chunks: Chunks<Row>): FeedSource =>
  chunkedSource(request, chunks, request.instants, secondOf);

export function daySource<Row>(request: FeedRequest, chunks: Chunks<Row>): FeedSource {
  const range = { gte: request.firstDay, lt: throughEndOf(request.lastDay) };
  return chunkedSource(request, chunks, range, (value) => value.slice(0, 10));
}
