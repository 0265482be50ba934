import { bareMetricKey } from './keys';
import { METRIC_DISPLAY_PAGES } from './pages';

export const NIGHT_SUMMARY_SLEEP_KEY = 'sleep_asleep_min';
export const NIGHT_SUMMARY_RESTING_HR_KEY = 'resting_hr_bpm';

/** Devices report these under different keys; the preferred one comes first. */
export const NIGHT_RESTING_HR_KEYS = [NIGHT_SUMMARY_RESTING_HR_KEY, 'resting_heart_rate'] as const;
export const NIGHT_HRV_KEYS = ['hrv_rmssd_ms', 'hrv_sdnn_ms'] as const;

/** The bare keys that the summary of last night is built from. */
export const NIGHT_KEYS: ReadonlySet<string> = new Set([
  NIGHT_SUMMARY_SLEEP_KEY,
  ...METRIC_DISPLAY_PAGES.sleep.stageKeys.map(bareMetricKey),
  ...NIGHT_RESTING_HR_KEYS,
  ...NIGHT_HRV_KEYS,
]);
