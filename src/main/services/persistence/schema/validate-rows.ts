import type { ServerRow } from '@shared/sdk/change-set';
import { logger } from '../../../logger';
import type { SchemaIssue } from './row-schema';
import { tableSchemaRegistry } from './row-schemas';

/**
 * A row that doesn't fit its schema is still the user's data: what doesn't fit is returned as
 * stored, and the error is logged by path and code only, since the values may be health data.
 */

const LOGGED_ISSUES = 3;

/** One invalid server column would otherwise log once for each row of each query. */
const _validationWarnedKeys = new Set<string>();

export function validateRow<T extends ServerRow>(table: string, row: T): T {
  const parsed = tableSchemaRegistry.get(table)?.safeParse(row);
  if (!parsed) return row;
  if (!parsed.success)
    logger.warn(`[Schema] Validation failed for ${table}:`, parsed.issues.slice(0, LOGGED_ISSUES));
  return parsed.data as T;
}

export function validateRows<T extends ServerRow>(table: string, rows: readonly T[]): T[] {
  const schema = tableSchemaRegistry.get(table);
  if (!schema) return [...rows];
  let failed = 0;
  let firstIssues: readonly SchemaIssue[] = [];
  const validated = rows.map((row) => {
    const parsed = schema.safeParse(row);
    if (!parsed.success && failed++ === 0) firstIssues = parsed.issues.slice(0, LOGGED_ISSUES);
    return parsed.data as T;
  });
  if (failed > 0) warnOnce(table, failed, firstIssues);
  return validated;
}

function warnOnce(table: string, failed: number, issues: readonly SchemaIssue[]): void {
  const signature = [table, ...issues.map(({ path, code }) => `${path.join('.')}:${code}`)].join(
    '|',
  );
  if (_validationWarnedKeys.has(signature)) return;
  _validationWarnedKeys.add(signature);
  logger.warn(
    `[Schema] Row validation failed for ${table} (${failed} row(s) this batch; further duplicates suppressed):`,
    issues,
  );
}
