import { isText, type UnknownRecord } from '../core/guards';
import { pastRowId } from '../days/past-rows';
import { askedColumnsOf, belongsToCompany, isTableName, TABLES } from './schema/tables';

/** Lists travel as lists, as JSON or as text in braces, and an empty value in any form. */
const plain = (value: unknown): string =>
  (isText(value) ? value : JSON.stringify(value ?? '')).replace(/[[\]{}"\s]/g, '');

/** Where nothing else tells since when a row has been off, any later edit would move that day. */
const askedIn = (table: string, { is_active, archived_at }: UnknownRecord): readonly string[] => {
  const columns = askedColumnsOf(table);
  return columns.includes('is_active') && is_active === false && !archived_at
    ? [...columns, 'updated_at']
    : columns;
};

/** Whether two versions of a row ask its client for different things. */
export const asksOtherwise = (table: string, before: UnknownRecord, after: UnknownRecord) =>
  askedIn(table, before).some((column) => plain(before[column]) !== plain(after[column]));

/**
 * The deleted copy that keeps what a row asks for until a day is over, or until a moment of it, when an
 * edit is about to change that; else null. Where one with its id exists, that one stays: it keeps what
 * was really in force.
 */
export function pastCopyOf<Row extends { readonly id: string }>(
  table: string,
  row: Row,
  changes: object,
  { until, now }: { readonly until: string; readonly now: string },
): (Row & { readonly deleted_at: string }) | null {
  const [before, after]: [UnknownRecord, UnknownRecord] = [{ ...row }, { ...row, ...changes }];
  const scope = isTableName(table) && TABLES[table].scope;
  // A template asks nobody for anything.
  if (
    !asksOtherwise(table, before, after) ||
    before.deleted_at ||
    (scope && belongsToCompany(scope, before))
  )
    return null;
  return { ...row, id: pastRowId(row.id, until), deleted_at: now };
}
