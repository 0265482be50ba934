import type { MetricReadContext } from './read-context';
import type { DayRange } from './source-days';

/** A range of one client's daily metrics, fetched in one request. */
export interface Chunk {
  readonly context: MetricReadContext;
  readonly subject: string;
  readonly range: DayRange;
}

export const chunkKey = ({ context, subject, range }: Chunk): string =>
  JSON.stringify([
    context.actor,
    context.company,
    context.generation,
    subject,
    range.from,
    range.to,
  ]);
