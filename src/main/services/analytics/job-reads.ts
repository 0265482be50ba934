import { AnalyticsReadSupersededError } from '@shared/analytics/analytics-read';
import type { TableName } from '@shared/sdk/schema/tables';
import type { RowFields, TableRow } from '@shared/sdk/table-row';
import { logger } from '../../logger';
import type { MirrorReader } from '../persistence/reader/mirror-reader';
import type { ColumnOf, Selection, Where } from '../persistence/reader/query';
import { listedValues } from '../persistence/reader/where-sql';
import type { CatalogReadSession } from './catalog-read-session';
import { type MergedQuery, MergedReads } from './merged-reads';
import type { AnalyticsReadScheduler } from './read-scheduler';
import { SlicedReader } from './sliced-reader';

/** The condition that picks the rows by ids of clients or parent rows, if one does. */
function linkOf<T extends TableName>(where: Where<T>) {
  for (const [column, condition] of Object.entries(where)) {
    const ids =
      /(?:^id|_id|_by)$/.test(column) && column !== 'company_id' && listedValues(condition);
    if (ids) return { column: column as ColumnOf<T>, ids: ids.map(String) };
  }
  return null;
}

/** The mirror as one computation sees it: each query takes its turn and checks the job's scope. */
export class JobReads {
  /** False once a failed query was taken as empty. Such figures are shown, but never kept. */
  isComplete = true;

  constructor(
    private readonly reader: MirrorReader,
    private readonly scheduler: AnalyticsReadScheduler,
    readonly catalog: CatalogReadSession,
    readonly assertCurrent: () => void,
    private readonly merged?: MergedReads,
  ) {}

  /** Queries for a part of this job that has a scope of its own. */
  within(assertCurrent: () => void): JobReads {
    return new JobReads(this.reader, this.scheduler, this.catalog, assertCurrent, this.merged);
  }

  /** For clients that are computed side by side: they share their queries. */
  merging(): JobReads {
    const { reader, scheduler, catalog, assertCurrent } = this;
    const merged = new MergedReads(reader, scheduler, assertCurrent);
    return new JobReads(reader, scheduler, catalog, assertCurrent, merged);
  }

  /** As of when the job computes. */
  now(): number {
    return this.merged?.now ?? this.reader.knownUntil();
  }

  /** Lets the event loop run if it is due; for breaks between computations. */
  checkpoint(): Promise<void> {
    return this.scheduler.checkpoint(this.assertCurrent);
  }

  async run<T>(read: (reader: MirrorReader) => T | Promise<T>): Promise<T> {
    const value = await this.scheduler.inTurn(this.assertCurrent, () => read(this.reader));
    this.assertCurrent();
    return value;
  }

  /** For what a job asks about all of its clients before it computes any. */
  get sliced(): SlicedReader {
    return new SlicedReader(this.reader, this);
  }

  /** A query that a job over many clients makes for all of them at once. */
  async find<Row>(ids: readonly string[], query: MergedQuery<Row>): Promise<readonly Row[]> {
    if (!this.merged) return ids.length ? this.run((reader) => query.run({ in: ids }, reader)) : [];
    const rows = await this.merged.read(ids, query);
    this.assertCurrent();
    return rows;
  }

  /** For selections that stay small, such as one client's rows of a few months. */
  rows<T extends TableName>(
    table: T,
    where: Where<T>,
    { withPast }: Pick<Selection<T>, 'withPast'> = {},
  ): Promise<readonly TableRow<T>[]> {
    const link = linkOf(where);
    if (!link) return this.run((reader) => reader.rows(table, { where, withPast }));
    const { column, ids } = link;
    return this.find(ids, {
      shape: JSON.stringify([table, { ...where, [column]: column }, withPast]),
      run: (slice, reader) =>
        reader.rows(table, { where: { ...where, [column]: slice }, withPast }),
      idOf: (row) => Reflect.get(row, column),
    });
  }

  /** For the tables in which a client has hundreds of rows. */
  fields<T extends TableName, C extends ColumnOf<T>>(
    table: T,
    fields: readonly [C, ...C[]],
    where: Where<T>,
  ): Promise<readonly RowFields<T, C | 'id'>[]> {
    const link = linkOf(where);
    if (!link) return this.run((reader) => reader.fields(table, fields, { where }));
    const { column, ids } = link;
    return this.find(ids, {
      shape: JSON.stringify([table, fields, { ...where, [column]: column }]),
      run: (slice, reader) =>
        reader.fields<T, ColumnOf<T>>(table, [column, ...fields], {
          where: { ...where, [column]: slice },
        }),
      idOf: (row) => Reflect.get(row, column),
    });
  }

  /** For rows that the figures can do without. A superseded read still ends the job. */
  async orEmpty<Row>(table: TableName, read: Promise<readonly Row[]>): Promise<readonly Row[]> {
    try {
      return await read;
    } catch (error) {
      if (error instanceof AnalyticsReadSupersededError) throw error;
      logger.error(`[AnalyticsService] Error reading ${table}:`, error);
      this.isComplete = false;
      return [];
    }
  }

  optionalRows<T extends TableName>(table: T, where: Where<T>): Promise<readonly TableRow<T>[]> {
    return this.orEmpty(table, this.rows(table, where));
  }
}
