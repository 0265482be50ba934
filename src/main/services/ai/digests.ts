import { canonicalJson } from '@shared/core/canonical-json';
import type { UnknownRecord } from '@shared/core/guards';
import { sha256 } from '../sha256';

/** Depends on the order of keys. */
export const hash = (value: unknown): string => sha256(JSON.stringify(value) ?? '');

export const rowVersion = (row: UnknownRecord): string => hash(canonicalJson(row));

export const aiValuesEqual = (a: unknown, b: unknown): boolean =>
  canonicalJson(a) === canonicalJson(b);

export const key = (row: UnknownRecord): string => String(row.id ?? row.habit_id ?? row.user_id);
