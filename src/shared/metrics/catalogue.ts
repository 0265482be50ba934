import type { SharingCategory } from '../health-consent';
import { DAILY_MIRROR_V2_KEYS } from './daily-mirror';

/** A and B: sensor streams; C: one value a day; D: typed by people; E: computed by a service. */
export type MetricClass = 'A' | 'B' | 'C' | 'D' | 'E';

export const METRIC_CLASS_BY_KEY: Readonly<Record<string, MetricClass>> = { heart_rate: 'A' };

export const sensorKeys: readonly string[] = ['heart_rate', ...DAILY_MIRROR_V2_KEYS];

/** The consent category that covers a key, as `metric_entries` names it. */
export const HEALTH_CONSENT_MAP: Readonly<Record<string, SharingCategory | undefined>> = {
  heart_rate: 'vitals',
  steps: 'activity',
  body_weight: 'body',
};
