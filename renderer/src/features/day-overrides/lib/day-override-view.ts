/*
 * Turns a stored row into the camel-case view that the hooks work with, filling missing columns
 * with null or an empty string.
 */
import { DAY_OVERRIDE_FEATURES, DAY_OVERRIDE_MODES } from '@shared/contracts/day-overrides';
import { isOneOf, isRecord } from '@shared/core/guards';
import { dateOnly } from '@shared/days/civil-day';
import type { TableRow } from '@shared/sdk/table-row';

/** Null for a feature or mode that this version doesn't know. */
export function toDayOverrideView(row: TableRow<'day_overrides'>) {
  const { feature, mode } = row;
  if (!isOneOf(DAY_OVERRIDE_FEATURES, feature) || !isOneOf(DAY_OVERRIDE_MODES, mode)) return null;
  // A date that `dateOnly` can't read is kept as it stands, and a payload that isn't a record
  // becomes null.
  return {
    id: row.id,
    userId: row.user_id ?? '',
    clientContractId: row.client_contract_id ?? null,
    feature,
    overrideDate: dateOnly(row.override_date) ?? row.override_date ?? '',
    mode,
    payload: isRecord(row.payload) ? row.payload : null,
    note: row.note ?? null,
    updatedAt: row.updated_at ?? '',
  };
}

/**
 * Derived from the function, so a field added there is part of the type at once.
 */
export type DayOverrideView = NonNullable<ReturnType<typeof toDayOverrideView>>;
