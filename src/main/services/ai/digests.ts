import { canonicalJson, isSameJson } from '@shared/core/canonical-json';
import type { UnknownRecord } from '@shared/core/guards';
import { sha256 } from '../sha256';

/** Depends on the order of keys. */
export const hash = (value: unknown): string => sha256(JSON.stringify(value) ?? '');

export const rowVersion = (row: UnknownRecord): string => hash(canonicalJson(row));

export const aiValuesEqual = isSameJson;

export const key = (row: UnknownRecord): string => String(row.id ?? row.habit_id ?? row.user_id);
