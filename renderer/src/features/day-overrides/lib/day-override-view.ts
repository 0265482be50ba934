import {
  DAY_OVERRIDE_FEATURES,
  DAY_OVERRIDE_MODES,
  type DayOverrideFeature,
} from '@shared/contracts/day-overrides';
import { isOneOf, isRecord } from '@shared/core/guards';
import { dateOnly } from '@shared/days/civil-day';
import type { TableRow } from '@shared/sdk/table-row';

/** Null for a feature or mode that this version doesn't know. */
export function toDayOverrideView(row: TableRow<'day_overrides'>) {
  const { feature, mode } = row;
  if (!isOneOf(DAY_OVERRIDE_FEATURES, feature) || !isOneOf(DAY_OVERRIDE_MODES, mode)) return null;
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

export type DayOverrideView = NonNullable<ReturnType<typeof toDayOverrideView>>;

/** Where a day has duplicates, the one updated last counts. */
export const findDayOverride = (
  views: readonly DayOverrideView[],
  feature: DayOverrideFeature,
  day: string,
): DayOverrideView | null =>
  views
    .filter((view) => view.feature === feature && view.overrideDate === day)
    .reduce<DayOverrideView | null>(
      (newest, view) => (newest && newest.updatedAt >= view.updatedAt ? newest : view),
      null,
    );
