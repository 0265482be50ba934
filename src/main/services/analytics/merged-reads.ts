import { setImmediate as nextLoopTurn } from 'node:timers/promises';
import type { MirrorReader } from '../persistence/reader/mirror-reader';
import { QueryPace } from './query-pace';
import type { AnalyticsReadScheduler } from './read-scheduler';

const MOST_IDS = 1024;

export interface MergedQuery<Row> {
  /** Equal for two queries exactly when they differ in nothing but their ids. */
  readonly shape: string;
  readonly run: (ids: { readonly in: readonly string[] }, reader: MirrorReader) => readonly Row[];
  /** For which of the ids a row was found. */
  readonly idOf: (row: Row) => unknown;
}

interface Group {
  /** The ids of each caller. */
  readonly callers: (readonly string[])[];
  readonly results: Promise<readonly (readonly unknown[])[]>;
}

/**
 * Computations that run side by side, one for each client, make the same queries at the same time.
 * This makes each of them once for many clients: with thousands of clients of whom little is
 * stored, nearly all the time goes into queries as such.
 */
export class MergedReads {
  readonly #beganAt = Date.now();
  readonly #open = new Map<string, Group>();
  /** By shape. */
  readonly #paces = new Map<string, QueryPace>();

  constructor(
    private readonly reader: MirrorReader,
    private readonly scheduler: AnalyticsReadScheduler,
    private readonly assertCurrent: () => void,
  ) {}

  /**
   * One instant for all clients; bounds that differed by a millisecond would keep queries apart. It
   * moves only when an outage ends meanwhile: figures as of before it would be kept as current ones.
   */
  get now(): number {
    return this.reader.knownUntil(this.#beganAt);
  }

  /** In the order in which the query returns them. Without ids it waits like the other callers. */
  async read<Row>(ids: readonly string[], query: MergedQuery<Row>): Promise<Row[]> {
    let group = this.#open.get(query.shape);
    if (!group) {
      const callers: Group['callers'] = [];
      group = { callers, results: this.#run(callers, query) };
      this.#open.set(query.shape, group);
    }
    const position = group.callers.push(ids) - 1;
    const results = await group.results;
    // Queries of one shape return rows of one type.
    return results[position] as Row[];
  }

  async #run<Row>(callers: Group['callers'], query: MergedQuery<Row>): Promise<Row[][]> {
    await nextLoopTurn();
    this.#open.delete(query.shape);
    const results = callers.map((): Row[] => []);
    const pace = this.#paceOf(query.shape);
    let asking = new Map<unknown, Row[][]>();
    for (const [position, ids] of callers.entries()) {
      // A caller's ids stay together, so that its rows keep the order of one query.
      if (asking.size + ids.length > pace.ids) {
        await this.#find(query, asking, pace);
        asking = new Map();
      }
      const result = results[position] ?? [];
      for (const id of new Set(ids)) asking.set(id, [...(asking.get(id) ?? []), result]);
    }
    await this.#find(query, asking, pace);
    return results;
  }

  async #find<Row>(
    query: MergedQuery<Row>,
    asking: ReadonlyMap<unknown, Row[][]>,
    pace: QueryPace,
  ): Promise<void> {
    if (asking.size === 0) return;
    const ids = { in: [...asking.keys()].map(String) };
    const rows = await this.scheduler.inTurn(this.assertCurrent, () =>
      pace.run(asking.size, () => query.run(ids, this.reader)),
    );
    for (const row of rows) {
      for (const result of asking.get(query.idOf(row)) ?? []) result.push(row);
    }
  }

  #paceOf(shape: string): QueryPace {
    const pace = this.#paces.get(shape) ?? new QueryPace(MOST_IDS);
    this.#paces.set(shape, pace);
    return pace;
  }
}
