import type { PagedResult, PageQuery } from '@shared/mirror/page-query';
import { applyAdvancedQuery } from './memory-query';
import { buildSqlPage, queryTargetsDeletedAt, type SqlPage } from './page-query';
import { type CandidateStore, getAdmittedRowCandidates, rowsUnlessAbsent } from './row-candidates';

type Row = Record<string, unknown>;

/** What every analytics service reads the mirror through: live rows, validated and admitted. */
export interface AnalyticsPersistence {
  genericGet(table: string, id: string): Promise<Row | null>;
  genericGetPageAdvanced(table: string, query: PageQuery): Promise<PagedResult<Row>>;
  /** The page's rows without a count; a reader that lacks this uses the items of the page. */
  genericGetRowsAdvanced?(table: string, query: PageQuery): Promise<readonly Row[]>;
}

/** The local store as the adapter needs it. */
export interface AnalyticsStore extends CandidateStore {
  getRowById(table: string, id: string): Row | null;
  getRows(table: string): Row[];
  getPageSql(table: string, page: SqlPage): PagedResult<Row>;
  canPageBeforeHealthAdmission(table: string): boolean;
}

const isBound = (bound: number | undefined): boolean =>
  bound === undefined || (Number.isSafeInteger(bound) && bound >= 0);

/**
 * Reads the mirror, in the database where health admission can't change the result. It holds
 * nothing: every query calls the store again, so a change of consent counts from the next query on.
 */
export class SdkAnalyticsPersistenceAdapter implements AnalyticsPersistence {
  constructor(private readonly store: AnalyticsStore) {}

  async genericGet(table: string, id: string): Promise<Row | null> {
    return this.store.getRowById(table, id);
  }

  async genericGetPageAdvanced(table: string, query: PageQuery): Promise<PagedResult<Row>> {
    const page = this.#sqlPage(table, query);
    return page ? this.store.getPageSql(table, page) : this.#queryInMemory(table, query);
  }

  async genericGetRowsAdvanced(table: string, query: PageQuery): Promise<readonly Row[]> {
    const { store } = this;
    const page = this.#sqlPage(table, query);
    if (!page) return this.#queryInMemory(table, query).items;
    const values = [...page.values, page.limit, page.offset];
    return rowsUnlessAbsent(store, table, () => store.getRowsSql(table, page.sql, values));
  }

  /** Null when the query has to run over rows that were admitted before. */
  #sqlPage(table: string, query: PageQuery): SqlPage | null {
    const isBounded = isBound(query.offset) && isBound(query.limit);
    if (!isBounded || queryTargetsDeletedAt(query)) return null;
    return this.store.canPageBeforeHealthAdmission(table) ? buildSqlPage(table, query) : null;
  }

  #queryInMemory(table: string, query: PageQuery): PagedResult<Row> {
    const rows = getAdmittedRowCandidates(this.store, table, query) ?? this.store.getRows(table);
    return applyAdvancedQuery(rows, query, table);
  }
}
