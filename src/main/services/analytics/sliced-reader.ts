import { slices } from '@shared/core/slices';
import type { MirrorReader } from '../persistence/reader/mirror-reader';
import { analyticsReadScheduler } from './read-scheduler';
import type { ReadScope } from './read-scope';

/** Ids per query, by how many rows each of them has: a query should touch a few hundred. */
export const SLICE = {
  oneRow: 500,
  someRows: 100,
  manyRows: 20,
  nestedRows: 10,
  history: 2,
} as const;

/** Queries about many clients, run a few ids at a time so that the main loop keeps turning. */
export class SlicedReader {
  constructor(
    private readonly reader: MirrorReader,
    private readonly scope: ReadScope,
  ) {}

  async over<Row>(
    ids: Iterable<string>,
    size: number,
    query: (slice: { readonly in: readonly string[] }, reader: MirrorReader) => readonly Row[],
  ): Promise<Row[]> {
    const results: (readonly Row[])[] = [];
    for (const slice of slices([...new Set(ids)], size)) {
      const read = () => query({ in: slice }, this.reader);
      results.push(await analyticsReadScheduler.inTurn(this.scope.assertCurrent, read));
    }
    return results.flat();
  }
}
