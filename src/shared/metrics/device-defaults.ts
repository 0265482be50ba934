/*
 * Lists label, unit and daily aggregation by the keys that health devices use. `metric` builds
 * each entry, and the table is checked against HealthMetricDefault while its keys stay literal
 * types. It is written out separately from METRICS, so a change in one doesn't reach the other.
 * The two also differ in spelling: body_weight_kg is an alias there, and respiratory_rate has
 * 'breaths/min' here but '/min' there, so unit texts can't be compared across them.
 */
import type { DailyAggregation } from './metric-definition';

export interface HealthMetricDefault {
  readonly label: string;
  readonly unit: string;
  readonly aggregation: DailyAggregation;
}

/**
 * The type of `aggregation` makes a misspelt one fail to compile at its own line. Label and unit
 * are both plain strings, so swapping those two would still compile.
 */
const metric = (label: string, unit: string, aggregation: DailyAggregation) => ({
  label,
  unit,
  aggregation,
});

/** The vocabulary of health devices: how they name, measure and sum up what they send. */
export const HEALTH_METRIC_DEFAULTS = {
  steps_daily: metric('Daily Steps', 'steps', 'sum'),
  active_calories: metric('Active Calories', 'kcal', 'sum'),
  exercise_minutes: metric('Exercise Minutes', 'min', 'sum'),
  flights_climbed: metric('Flights Climbed', 'flights', 'sum'),
  distance_km: metric('Distance', 'km', 'sum'),
  heart_rate_bpm: metric('Heart Rate', 'bpm', 'avg'),
  resting_hr_bpm: metric('Resting Heart Rate', 'bpm', 'avg'),
  hrv_sdnn_ms: metric('HRV (SDNN)', 'ms', 'avg'),
  vo2_max: metric('VO₂ Max', 'mL/kg/min', 'latest'),
  body_weight_kg: metric('Body Weight', 'kg', 'latest'),
  body_fat_pct: metric('Body Fat', '%', 'latest'),
  bmi: metric('BMI', '', 'latest'),
  lean_body_mass_kg: metric('Lean Body Mass', 'kg', 'latest'),
  muscle_mass_kg: metric('Muscle Mass', 'kg', 'latest'),
  bp_systolic: metric('Blood Pressure (Systolic)', 'mmHg', 'avg'),
  bp_diastolic: metric('Blood Pressure (Diastolic)', 'mmHg', 'avg'),
  spo2_pct: metric('Blood Oxygen', '%', 'avg'),
  respiratory_rate: metric('Respiratory Rate', 'breaths/min', 'avg'),
  body_temperature: metric('Body Temperature', '°C', 'avg'),
  sleep_asleep_min: metric('Sleep Duration', 'min', 'sum'),
  sleep_deep_min: metric('Deep Sleep', 'min', 'sum'),
  sleep_rem_min: metric('REM Sleep', 'min', 'sum'),
  sleep_light_min: metric('Light Sleep', 'min', 'sum'),
  sleep_efficiency_pct: metric('Sleep Efficiency', '%', 'avg'),
  sleep_score: metric('Sleep Score', '', 'latest'),
  blood_glucose_mgdl: metric('Blood Glucose', 'mg/dL', 'avg'),
  daily_water_ml: metric('Water Intake', 'mL', 'sum'),
} as const satisfies Record<string, HealthMetricDefault>;
