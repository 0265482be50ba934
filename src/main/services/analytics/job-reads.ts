import { AnalyticsReadSupersededError } from '@shared/analytics/analytics-read';
import type { TableName } from '@shared/sdk/generated/tables';
import type { RowFields, TableRow } from '@shared/sdk/table-row';
import { logger } from '../../logger';
import type { MirrorReader } from '../persistence/reader/mirror-reader';
import type { ColumnOf, Where } from '../persistence/reader/query';
import type { CatalogReadSession } from './catalog-read-session';
import type { AnalyticsReadScheduler } from './read-scheduler';

/** The mirror as one computation sees it: each query takes its turn and checks the job's scope. */
export class JobReads {
  /** False once a failed query was taken as empty. Such figures are shown, but never kept. */
  isComplete = true;

  constructor(
    private readonly reader: MirrorReader,
    private readonly scheduler: AnalyticsReadScheduler,
    readonly catalog: CatalogReadSession,
    readonly assertCurrent: () => void,
  ) {}

  /** Queries for a part of this job that has a scope of its own. */
  within(assertCurrent: () => void): JobReads {
    return new JobReads(this.reader, this.scheduler, this.catalog, assertCurrent);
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

  /** For selections that stay small, such as one client's rows of a few months. */
  rows<T extends TableName>(table: T, where: Where<T>): Promise<TableRow<T>[]> {
    return this.run((reader) => reader.rows(table, { where }));
  }

  /** For the tables in which a client has hundreds of rows. */
  fields<T extends TableName, C extends ColumnOf<T>>(
    table: T,
    fields: readonly [C, ...C[]],
    where: Where<T>,
  ): Promise<RowFields<T, C | 'id'>[]> {
    return this.run((reader) => reader.fields(table, fields, { where }));
  }

  /** For rows that the figures can do without. A superseded read still ends the job. */
  async orEmpty<Row>(table: TableName, read: Promise<Row[]>): Promise<Row[]> {
    try {
      return await read;
    } catch (error) {
      if (error instanceof AnalyticsReadSupersededError) throw error;
      logger.error(`[AnalyticsService] Error reading ${table}:`, error);
      this.isComplete = false;
      return [];
    }
  }

  optionalRows<T extends TableName>(table: T, where: Where<T>): Promise<TableRow<T>[]> {
    return this.orEmpty(table, this.rows(table, where));
  }
}
