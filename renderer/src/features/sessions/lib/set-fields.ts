import { jsonRecord } from '@shared/core/json-column';
import { finiteOrNull } from '@shared/core/numbers';
import { INTERVAL_MINUTES } from '@shared/training/activity-units';
import type { MetricFieldDef } from '@shared/training/metric-fields';
import { extractMetricKeys, metricFieldOf } from '@shared/training/metric-schema';
import { isCompositeMetric } from '@shared/training/set-spec';
import { metricText, parseMetricText } from '@/features/workouts/lib/metric-text';
import { loadScale, type UnitSystem } from '@/lib/format';
import type { SetRow, SetUpdates } from './session-writes';

/** One input of a set row. All numbers are in the unit of the box. */
export interface SetField extends MetricFieldDef {
  readonly actual: number | null;
  readonly planned: number | null;
  toStored(shown: number): number | null;
}

/** Stored in columns; every other metric lives in `actual_metrics`. */
const COLUMNS = new Map<string, 'weight_kg' | 'reps' | 'rpe' | 'rest_seconds'>([
  ['weight', 'weight_kg'],
  ['reps', 'reps'],
  ['rpe', 'rpe'],
  ['rest', 'rest_seconds'],
]);

function storedValue(set: SetRow, side: 'planned' | 'actual', key: string): number | null {
  const column = COLUMNS.get(key);
  return finiteOrNull(column ? set[`${side}_${column}`] : jsonRecord(set[`${side}_metrics`])[key]);
}

const AS_STORED = { toShown: Number, toStored: Number };

/** The schema is that of the exercise or activity. A set may have other metrics of its own. */
export function setFields(
  set: SetRow,
  metricsSchema: unknown,
  isActivity: boolean,
  units: UnitSystem,
): SetField[] {
  const own = { ...jsonRecord(set.planned_metrics), ...jsonRecord(set.actual_metrics) };
  const metrics = [...new Set([...extractMetricKeys(metricsSchema), ...Object.keys(own)])].filter(
    (key) => !COLUMNS.has(key) && key !== 'rest_seconds' && !isCompositeMetric(key),
  );
  const { label: unit, ...load } = loadScale(set.load_display_unit, units);
  const keys = [...metrics, ...(isActivity ? ['rest'] : COLUMNS.keys())];
  return keys.map((key) => {
    const ownScale = isActivity && key === 'duration' ? INTERVAL_MINUTES : AS_STORED;
    const { toShown, ...scale } = key === 'weight' ? { unit, ...load } : ownScale;
    const shown = (side: 'planned' | 'actual') => {
      const value = storedValue(set, side, key);
      return value === null ? null : toShown(value);
    };
    return {
      ...metricFieldOf(key, metricsSchema),
      ...scale,
      ...(key === 'pace' && { unit: '/km' }),
      actual: shown('actual'),
      planned: shown('planned'),
    };
  });
}

/** The value to store: null for an empty box, undefined for what the field can't hold. */
export function readField(field: SetField, text: string): number | null | undefined {
  if (text.trim() === '') return null;
  const shown = parseMetricText(field, text);
  return shown === null ? undefined : (field.toStored(shown) ?? undefined);
}

/** One step up or down within the field's bounds. An empty box starts from the planned value. */
export function steppedText(field: SetField, text: string, direction: 1 | -1): string {
  const from = text.trim() ? parseMetricText(field, text) : (field.planned ?? field.min ?? 0);
  if (from === null) return text;
  const next = metricText(
    field.key,
    from + direction * (field.step ?? (field.type === 'decimal' ? 0.1 : 1)),
  );
  return readField(field, next) === undefined ? text : next;
}

export function fieldUpdate(stored: SetRow, key: string, value: number | null): SetUpdates {
  const column = COLUMNS.get(key);
  return column
    ? { [`actual_${column}`]: value }
    : { actual_metrics: { ...jsonRecord(stored.actual_metrics), [key]: value } };
}

/** What of a metric set counts as the planned work. */
const WORK_METRICS = ['duration', 'distance'];

/**
 * Logging a set takes the planned work where none was entered. Its time is known only while the
 * client trains.
 */
export function completionUpdate(stored: SetRow, isUnderWay: boolean): SetUpdates {
  const logged = (key: string) =>
    storedValue(stored, 'actual', key) ?? storedValue(stored, 'planned', key);
  const metrics = WORK_METRICS.map((key) => [key, logged(key)] as const).filter(
    ([, value]) => value !== null,
  );
  return {
    status: 'completed',
    ...(isUnderWay && { completed_at: new Date().toISOString() }),
    actual_reps: logged('reps'),
    actual_weight_kg: logged('weight'),
    ...(metrics.length > 0 && {
      actual_metrics: { ...jsonRecord(stored.actual_metrics), ...Object.fromEntries(metrics) },
    }),
  };
}

/** A reopened set gives back what logging took from the plan, and keeps what was typed. */
export function reopenUpdate(stored: SetRow): SetUpdates {
  const isPlanned = (key: string) =>
    storedValue(stored, 'actual', key) === storedValue(stored, 'planned', key);
  const metrics = Object.entries(jsonRecord(stored.actual_metrics));
  return {
    status: 'pending',
    completed_at: null,
    reps_variance: null,
    weight_variance_kg: null,
    ...(isPlanned('reps') && { actual_reps: null }),
    ...(isPlanned('weight') && { actual_weight_kg: null }),
    ...(metrics.length > 0 && {
      actual_metrics: Object.fromEntries(
        metrics.filter(([key]) => !(WORK_METRICS.includes(key) && isPlanned(key))),
      ),
    }),
  };
}
