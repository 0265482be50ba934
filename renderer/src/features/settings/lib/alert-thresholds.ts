import { clamp } from '@shared/core/numbers';

/** A threshold holds text while its field is empty. */
export type Thresholds = Readonly<Record<string, number | string>>;

interface Limit {
  readonly min: number;
  readonly max: number;
}

const ALERT_RULE_THRESHOLD_LIMITS: Readonly<Record<string, Readonly<Record<string, Limit>>>> = {
  focus_missing_entry: { days: { min: 2, max: 14 } },
};

export const thresholdLimit = (kind: string, name: string): Limit | undefined =>
  ALERT_RULE_THRESHOLD_LIMITS[kind]?.[name];

/** For sending only: clamping while typing would turn the "1" of "12" into a 2. */
export const clampThresholds = (kind: string, thresholds: Thresholds): Thresholds =>
  Object.fromEntries(
    Object.entries(thresholds).map(([name, value]) => {
      const limit = thresholdLimit(kind, name);
      if (!limit || typeof value !== 'number') return [name, value];
      return [name, clamp(value, limit.min, limit.max)];
    }),
  );
