import { createHash } from 'node:crypto';
import { canonicalJson } from '@shared/core/canonical-json';
import type { UnknownRecord } from '@shared/core/guards';

/** Depends on the order of keys. */
export const hash = (value: unknown): string =>
  createHash('sha256')
    .update(JSON.stringify(value) ?? '')
    .digest('hex');

export const rowVersion = (row: UnknownRecord): string => hash(canonicalJson(row));

export const aiValuesEqual = (a: unknown, b: unknown): boolean =>
  canonicalJson(a) === canonicalJson(b);

export const key = (row: UnknownRecord): string => String(row.id ?? row.habit_id ?? row.user_id);
