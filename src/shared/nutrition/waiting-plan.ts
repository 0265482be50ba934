/**
 * A plan that was assigned for a day to come. It is inactive until then, since phones may go by the
 * switch alone, and carries its mark in `data`, which other programs preserve unread.
 */
import type { UnknownRecord } from '../core/guards';
import { jsonRecord } from '../core/json-column';

const MARK = 'waits_for_start';

export const isWaiting = ({ data }: { readonly data?: unknown }): boolean =>
  jsonRecord(data)[MARK] === true;

export function withWaiting(data: unknown, waits: boolean): UnknownRecord {
  const { [MARK]: _, ...rest } = jsonRecord(data);
  return waits ? { ...rest, [MARK]: true } : rest;
}
