/*
 * Turns a profile's heart rate and pace thresholds into a list of known values and a set of heart
 * rate zones. Four stored boundaries win over those computed from maximum and resting rate; with
 * neither, the zones stay empty while the values are still listed.
 */
import { jsonList } from '@shared/core/json-column';
import { finiteOrNull } from '@shared/core/numbers';
import type { Profile } from '@shared/people/person';
import { formatMinutesSeconds } from '@shared/text/clock-text';

/**
 * Each name is also the prefix of its `_source` and `_set_at` columns, which the summary reads.
 */
const FIELDS = ['hr_max', 'hr_rest_manual', 'lthr', 'threshold_pace_s_per_km'] as const;

/**
 * The number of shares also decides how many measured boundaries are required.
 */
const RESERVE_SHARES = [0.6, 0.7, 0.8, 0.9];

function zoneModel(profile: Partial<Profile>): {
  model: 'manual' | 'karvonen' | 'none';
  boundaries: number[];
} {
  // Values that are not finite numbers are dropped, so four entries with one unreadable leave
  // three, and the computed model is tried instead.
  const measured = jsonList(profile.hr_zone_boundaries).flatMap(
    (value) => finiteOrNull(value) ?? [],
  );
  if (measured.length === RESERVE_SHARES.length) return { model: 'manual', boundaries: measured };
  // A maximum of 190 and a rest of 50 leave a reserve of 140, which gives the boundaries 134, 148,
  // 162 and 176. A missing value becomes 0 and fails the check.
  const max = profile.hr_max ?? 0;
  const rest = profile.hr_rest_manual ?? 0;
  const isPlausible = max >= 100 && max <= 230 && rest >= 25 && rest <= 120 && rest < max;
  return isPlausible
    ? {
        model: 'karvonen',
        boundaries: RESERVE_SHARES.map((share) => Math.round(rest + (max - rest) * share)),
      }
    : { model: 'none', boundaries: [] };
}

/** An implausible value is listed, so that somebody notices it, but anchors no zones. */
export function hrThresholdSummary(profile: Partial<Profile>) {
  const entries = FIELDS.flatMap((field) => {
    const value = finiteOrNull(profile[field]);
    return value === null
      ? []
      : { field, value, source: profile[`${field}_source`], setAt: profile[`${field}_set_at`] };
  });
  const { model, boundaries } = zoneModel(profile);
  // The leading undefined opens zone 1 downwards and shifts the list, so `boundaries[index]` is
  // where the next zone begins. With 134 and 148, zone 1 ends at 133 and zone 2 runs from 134 to
  // 147; the last zone has no upper end.
  const zones = (model === 'none' ? [] : [undefined, ...boundaries]).map((lower, index) => {
    const next = boundaries[index];
    return { zone: index + 1, lower, upper: next === undefined ? undefined : next - 1 };
  });
  return { entries, zones: { model, boundaries, zones } };
}

export const formatPaceSPerKm = formatMinutesSeconds;
