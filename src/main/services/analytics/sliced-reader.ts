import { setImmediate as nextLoopTurn } from 'node:timers/promises';
import { slices } from '@shared/core/slices';
import type { MirrorReader } from '../persistence/reader/mirror-reader';
import type { ReadScope } from './read-scope';

/** Queries about many clients, run a few ids at a time so that the main loop keeps turning. */
export class SlicedReader {
  constructor(
    private readonly reader: MirrorReader,
    private readonly scope: Pick<ReadScope, 'assertCurrent'>,
  ) {}

  /** Choose `size` so that one query touches no more than about a thousand rows. */
  async over<Row>(
    ids: Iterable<string>,
    size: number,
    query: (slice: { readonly in: readonly string[] }, reader: MirrorReader) => readonly Row[],
  ): Promise<Row[]> {
    const results: (readonly Row[])[] = [];
    for (const slice of slices([...new Set(ids)], size)) {
      await nextLoopTurn();
      this.scope.assertCurrent();
      results.push(query({ in: slice }, this.reader));
    }
    return results.flat();
  }
}

/** Ids per query, by how many rows each of them has. */
export const SLICE = { oneRow: 500, someRows: 100, manyRows: 20, history: 2 } as const;
