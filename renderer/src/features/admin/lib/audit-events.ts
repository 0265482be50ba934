import type { AuditQuery } from '@shared/bridge/members/audit-trail';
import { asRecord, isText, parseJson } from '@shared/core/guards';
import { addDays } from '@shared/days/civil-day';
import { WITHHELD_VALUE } from '@shared/health/health-consent';
import { parseDayKey } from '@/lib/format';

/** Columns of the log hold JSON or JSON text; any other text is taken as it is. */
const parsed = (value: unknown): unknown => (isText(value) ? (parseJson(value) ?? value) : value);

/** `withheld` is shown for each value that may not be read. */
export function tryFormat(value: unknown, withheld = ''): string {
  const content = parsed(value);
  if (isText(content)) return content;
  const worded = (_key: string, each: unknown) => (each === WITHHELD_VALUE ? withheld : each);
  return JSON.stringify(content, worded, 2) ?? '';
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
