import { canonicalMetricKey } from './keys';
import type { MetricProfileId } from './metric-definition';

export type MetricPageId = 'blood_pressure' | 'body_measurements' | 'sleep';

/** A trend page that shows several metrics at once. Keys are canonical, in page order. */
export interface MetricDisplayPage {
  readonly id: MetricPageId;
  readonly profile: MetricProfileId;
  readonly keys: readonly string[];
  readonly primaryKey: string;
  readonly secondaryKey: string | null;
  /** Device spellings that belong to the page. */
  readonly aliases: readonly string[];
  /** Sleep stages from top to bottom of the stack. */
  readonly stageKeys: readonly string[];
  readonly inBedKey: string | null;
  readonly totalKey: string | null;
  readonly hypnogram: boolean;
  /** Whether the share of each phase has a personal band, and over how many days. */
  readonly phaseShareBand: boolean;
  readonly phaseShareLookbackDays: number;
  /** The two ends of a drawn pair. */
  readonly pairUpper: string | null;
  readonly pairLower: string | null;
  readonly tileOrder: readonly string[];
}

const PLAIN = {
  secondaryKey: null,
  aliases: [],
  stageKeys: [],
  inBedKey: null,
  totalKey: null,
  hypnogram: false,
  phaseShareBand: false,
  phaseShareLookbackDays: 0,
  pairUpper: null,
  pairLower: null,
  tileOrder: [],
} as const;

const health = (...keys: readonly string[]): readonly string[] =>
  keys.map((key) => `health.${key}`);

export const METRIC_DISPLAY_PAGES: Readonly<Record<MetricPageId, MetricDisplayPage>> = {
  blood_pressure: {
    ...PLAIN,
    id: 'blood_pressure',
    profile: 'P5',
    keys: health('blood_pressure_systolic', 'blood_pressure_diastolic'),
    primaryKey: 'health.blood_pressure_systolic',
    secondaryKey: 'health.blood_pressure_diastolic',
    aliases: ['bp_systolic', 'bp_diastolic'],
    pairUpper: 'health.blood_pressure_systolic',
    pairLower: 'health.blood_pressure_diastolic',
  },
  body_measurements: {
    ...PLAIN,
    id: 'body_measurements',
    profile: 'P1',
    keys: health(
      ...['hip_cm', 'thigh_cm', 'calf_cm', 'neck_cm', 'shoulder_cm', 'forearm_cm', 'chest_cm'],
      ...['bicep_cm', 'waist_circumference'],
    ),
    primaryKey: 'health.waist_circumference',
    tileOrder: health(
      ...['neck_cm', 'shoulder_cm', 'chest_cm', 'waist_circumference', 'hip_cm', 'bicep_cm'],
      ...['forearm_cm', 'thigh_cm', 'calf_cm'],
    ),
  },
  sleep: {
    ...PLAIN,
    id: 'sleep',
    profile: 'P4',
    keys: health(
      ...['sleep_asleep_min', 'sleep_awake_min', 'sleep_in_bed_min', 'sleep_deep_min'],
      ...['sleep_light_min', 'sleep_rem_min'],
    ),
    primaryKey: 'health.sleep_asleep_min',
    stageKeys: health('sleep_awake_min', 'sleep_rem_min', 'sleep_light_min', 'sleep_deep_min'),
    inBedKey: 'health.sleep_in_bed_min',
    totalKey: 'health.sleep_asleep_min',
    hypnogram: true,
    phaseShareBand: true,
    phaseShareLookbackDays: 28,
  },
};

/** The page that owns a key in any spelling. */
export function metricPageFor(key: string): MetricDisplayPage | null {
  const canonical = canonicalMetricKey(key);
  const owns = ({ keys, aliases }: MetricDisplayPage) =>
    keys.includes(canonical) || aliases.includes(key);
  return Object.values(METRIC_DISPLAY_PAGES).find(owns) ?? null;
}
