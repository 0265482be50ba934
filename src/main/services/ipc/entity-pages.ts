/*
 * Reads one page of an entity's rows, in SQL where that works and otherwise by paging rows in
 * memory. Both readers pass their SQL attempt through cutInDatabase, which turns an error into a
 * warning and null, so a failed query costs speed but does not fail the request. The SQL attempts
 * address sdkStorage by table name, while the plain fallback asks the context's repository for its
 * rows.
 */
import type { PagedResult, PageParams, PageQuery } from '@shared/mirror/page-query';
import { logger } from '../../logger';
import { basicPage } from '../persistence/query/basic-page';
import { applyAdvancedQuery } from '../persistence/query/memory-query';
import { buildSqlPage, deletedRowsOf } from '../persistence/query/page-query';
import { getAdmittedRowCandidates } from '../persistence/query/row-candidates';
import { isShown } from '../persistence/query/shown-rows';
import { sdkStorage } from '../persistence/sdk-storage';
import type { SdkOfflineRepository } from '../sdk/offline/repository';

/** One entity as the signed-in account has it now. */
export interface EntityContext {
  readonly entity: string;
  readonly table: string;
  readonly repo: SdkOfflineRepository;
}

type Page = PagedResult<Record<string, unknown>>;

export const SESSION_CHANGED = 'Account session changed during this operation';

/** The page computed in SQL, or null when it must be computed in memory from all rows. */
function cutInDatabase(label: string, read: () => Page | null): Page | null {
  try {
    return read();
  } catch (error) {
    logger.warn(`[${label}] SQL path failed, falling back to in-memory:`, error);
    return null;
  }
}

export async function readPage(
  { entity, table, repo }: EntityContext,
  params: PageParams,
): Promise<Page> {
  const page = cutInDatabase(`${entity}:getPage`, () => sdkStorage.getBasicPageSql(table, params));
  return page ?? basicPage(await repo.getAll(), params, table);
}

export async function readPageAdvanced(
  { entity, table, repo }: EntityContext,
  query: PageQuery,
): Promise<Page> {
  // The audit trail must not begin with what the server knew hours ago.
  if (table === 'audit_log' && !query.offset) await repo.sync();
  // The account may change while the sync above is awaited. The reads below go to sdkStorage by
  // table name, so without this check they would go on for a repository that is already disposed.
  if (repo.isDisposed()) throw new Error(SESSION_CHANGED);
  const page = cutInDatabase(`${entity}:getPageAdvanced`, () => {
    const sql = buildSqlPage(table, query);
    // A query that SQL cannot serve yields null without a warning, and takes the same in-memory
    // path as one that threw.
    return sql && sdkStorage.canPageBeforeHealthAdmission(table, query)
      ? sdkStorage.getPageSql(table, sql)
      : null;
  });
  if (page) return page;
  const deleted = deletedRowsOf(query);
  const withDeleted = Boolean(deleted.includeDeleted || deleted.withPast);
  // An empty candidate list counts as an answer; only null or undefined moves on to reading the
  // whole table.
  const rows =
    getAdmittedRowCandidates(sdkStorage, table, query, withDeleted) ??
    (withDeleted ? sdkStorage.getRows(table, true) : await repo.getAll());
  const candidates = withDeleted ? rows.filter((row) => isShown(row, deleted)) : rows;
  return applyAdvancedQuery(candidates, query, table);
}
