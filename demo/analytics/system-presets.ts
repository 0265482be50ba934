/*
 * Builds the fixed presets that head every preset list. Each pairs an analysis type with the
 * metric keys and the range of days that such an analysis takes as its configuration, so a
 * preset's `config` has to satisfy the limits that the workers check.
 */
import type { AnalyticsPreset } from '@shared/analytics/analytics-jobs';

const SLEEP = 'health.sleep_hours';
const VOLUME = 'workout.volume';
const WEIGHT = 'health.body_weight';
const CALORIES = 'nutrition.calories';
const STEPS = 'health.steps';
const RECOVERY = ['health.resting_hr_bpm', 'health.hrv_rmssd_ms'];

/**
 * The id is derived from the name: "Training & Recovery" is lowercased, the run " & " becomes one
 * hyphen, and the result is `system-training-recovery`. Renaming a preset therefore changes its
 * id, and two names that differ only in case or punctuation would collide.
 */
const preset = (
  name: string,
  type: AnalyticsPreset['type'],
  metricKeys: string[],
): AnalyticsPreset => ({
  id: `system-${name.toLowerCase().replace(/\W+/g, '-')}`,
  name,
  description: null,
  scope: 'system',
  type,
  config: { metricKeys, rangeDays: 90 },
});

/**
 * The longest list here has six metrics; a longer one must stay within `MAX_ANALYSIS_METRICS`.
 */
export const SYSTEM_PRESETS: readonly AnalyticsPreset[] = [
  preset('Training & Recovery', 'correlation', [VOLUME, 'workout.rpe', SLEEP, ...RECOVERY]),
  preset('Nutrition & Performance', 'correlation', [CALORIES, 'nutrition.protein_g', VOLUME]),
  preset('Sleep & Mood', 'correlation', [
    SLEEP,
    'health.mood',
    'health.energy_level',
    'health.stress_level',
  ]),
  preset('Body Composition Drivers', 'correlation', [WEIGHT, CALORIES, STEPS, VOLUME]),
  preset('Engagement & Results', 'correlation', [
    'supplement.adherence',
    'health.energy_level',
    VOLUME,
    WEIGHT,
  ]),
  preset('Training Load', 'trend', [VOLUME, 'workout.sets', 'workout.sessions', 'workout.rpe']),
  preset('Recovery Markers', 'trend', [
    ...RECOVERY,
    'health.sleep_asleep_min',
    'health.soreness_level',
  ]),
  preset('Nutrition Tracking', 'trend', [
    CALORIES,
    'nutrition.protein_g',
    'nutrition.carbs_g',
    'nutrition.fat_g',
  ]),
  preset('Body Composition', 'trend', [
    WEIGHT,
    'health.body_fat_pct',
    'health.waist_circumference',
  ]),
  preset('Activity & Steps', 'trend', [
    STEPS,
    'health.active_energy_kcal',
    'health.exercise_minutes',
  ]),
  preset('Full Client Overview', 'dashboard', [
    VOLUME,
    CALORIES,
    WEIGHT,
    SLEEP,
    STEPS,
    'health.mood',
  ]),
];
