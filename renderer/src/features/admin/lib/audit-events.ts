import { asRecord, isText, parseJson } from '@shared/core/guards';
import { addDays } from '@shared/days/civil-day';
import type { TableRow } from '@shared/sdk/table-row';
import { parseDayKey } from '@/lib/format';

/** Columns of the log hold JSON or JSON text; any other text is taken as it is. */
const parsed = (value: unknown): unknown => (isText(value) ? (parseJson(value) ?? value) : value);

export function tryFormat(value: unknown): string {
  const content = parsed(value);
  return isText(content) ? content : (JSON.stringify(content, null, 2) ?? '');
}

/** The id of the changed record, or its whole key when that has several columns. */
export function auditRecordKey(value: unknown): string {
  const key = parsed(value) ?? '';
  const { id } = asRecord(key);
  if (isText(id)) return id;
  return typeof key === 'object' ? JSON.stringify(key) : String(key);
}

export interface AuditFilter {
  /** Local days, both included. */
  readonly range: { readonly from?: string; readonly to?: string };
  /** Empty for everybody. */
  readonly userId: string;
  /** Empty for every table. */
  readonly table: string;
}

type Filterable = Pick<TableRow<'audit_log'>, 'changed_at' | 'changed_by' | 'table_name'>;

export function filterAuditRows<Row extends Filterable>(
  rows: readonly Row[],
  { range, userId, table }: AuditFilter,
): Row[] {
  const start = parseDayKey(range.from)?.getTime() ?? -Infinity;
  const end = parseDayKey(range.to && addDays(range.to, 1))?.getTime() ?? Infinity;
  const isInRange = ({ changed_at }: Row) => {
    if (!range.from && !range.to) return true;
    const time = Date.parse(changed_at ?? '');
    return time >= start && time < end;
  };
  return rows.filter(
    (row) =>
      (!userId || row.changed_by === userId) &&
      (!table || row.table_name === table) &&
      isInRange(row),
  );
}
