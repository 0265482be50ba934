import type { AuditQuery, AuditRow } from '@shared/bridge/members/audit-trail';
import { asRecord, isText, parseJson } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import { addDays } from '@shared/days/civil-day';
import { WITHHELD_VALUE } from '@shared/sdk/health-consent';
import type { TFunction } from 'i18next';
import { parseDayKey } from '@/lib/format';
import { storedValueText } from '@/lib/labels/stored-value';

/** Columns of the log hold JSON or JSON text; any other text is taken as it is. */
const parsed = (value: unknown): unknown => (isText(value) ? (parseJson(value) ?? value) : value);

/** Lays out lists and objects. Any other text stays as logged: a long number would lose digits. */
export function tryFormat(value: unknown): string {
  const content = parsed(value);
  if (isText(value) && !(content instanceof Object)) return value;
  return JSON.stringify(content, null, 2) ?? '';
}

const isEmpty = (value: unknown) => value === null || value === undefined || value === '';

/** What the event says itself: its record, company and time. */
const BOOKKEEPING = new Set(['id', 'company_id', 'created_at', 'updated_at', 'sync_version']);

/**
 * The logged columns with both their values. An update logs only what it changed; of a new or
 * deleted row, which is logged whole, only what it says is returned.
 */
export function loggedFields({ row_old, row_new }: Pick<AuditRow, 'row_old' | 'row_new'>) {
  const [before, after] = [jsonRecord(row_old), jsonRecord(row_new)];
  const fields = Object.keys({ ...before, ...after }).map((column) => ({
    column,
    before: before[column],
    after: after[column],
  }));
  if (row_old && row_new) return fields;
  return fields.filter(
    (field) => !BOOKKEEPING.has(field.column) && !isEmpty(field.before ?? field.after),
  );
}

/** `field` is the table and the column, as in "profiles.gender". */
export function loggedValue(t: TFunction, field: string, value: unknown): string {
  if (value === WITHHELD_VALUE) return t('admin.audit.withheld');
  const text = storedValueText(t, field, value);
  return text === undefined || text === value ? tryFormat(value) : text;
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

export const auditQueryOf = ({ range, userId, table }: AuditFilter): AuditQuery => ({
  since: parseDayKey(range.from)?.toISOString(),
  before: parseDayKey(range.to && addDays(range.to, 1))?.toISOString(),
  userId,
  table,
});
