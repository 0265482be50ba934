import type { MirrorReader } from '../persistence/reader/mirror-reader';
import { QueryPace } from './query-pace';
import { analyticsReadScheduler } from './read-scheduler';
import type { ReadScope } from './read-scope';

/** Few enough that busy clients who follow idle ones don't block the main loop. */
const MOST_IDS = 512;

/** Queries about many clients, run a few ids at a time so that the main loop keeps turning. */
export class SlicedReader {
  constructor(
    private readonly reader: MirrorReader,
    private readonly scope: Pick<ReadScope, 'assertCurrent'>,
  ) {}

  async over<Row>(
    ids: Iterable<string>,
    query: (slice: { readonly in: readonly string[] }, reader: MirrorReader) => readonly Row[],
  ): Promise<Row[]> {
    const all = [...new Set(ids)];
    const pace = new QueryPace(MOST_IDS);
    const results: (readonly Row[])[] = [];
    for (let done = 0; done < all.length; ) {
      const slice = all.slice(done, done + pace.ids);
      const read = () => pace.run(slice.length, () => query({ in: slice }, this.reader));
      results.push(await analyticsReadScheduler.inTurn(this.scope.assertCurrent, read));
      done += slice.length;
    }
    return results.flat();
  }
}
