import { createHash } from 'node:crypto';
import { isRecord, type UnknownRecord } from '@shared/core/guards';

/** Depends on the order of keys. */
export const hash = (value: unknown): string =>
  createHash('sha256')
    .update(JSON.stringify(value) ?? '')
    .digest('hex');

/** A server may return the members of a JSON column in any order. */
const canonicalJson = (value: unknown): string | undefined =>
  JSON.stringify(value, (_, member: unknown) =>
    isRecord(member)
      ? Object.fromEntries(Object.entries(member).sort(([a], [b]) => (a < b ? -1 : 1)))
      : member,
  );

export const rowVersion = (row: UnknownRecord): string => hash(canonicalJson(row));

export const aiValuesEqual = (a: unknown, b: unknown): boolean =>
  canonicalJson(a) === canonicalJson(b);

export const key = (row: UnknownRecord): string => String(row.id ?? row.habit_id ?? row.user_id);
