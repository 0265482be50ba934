/** What the cells of the set table show, and what typing into them does to a set. */

import { isText } from '@shared/core/guards';
import { INTERVAL_MINUTES } from '@shared/training/activity-units';
import type { MetricFieldDef } from '@shared/training/metric-fields';
import { formatRepRange, metricAcceptsRange, parseRepRange } from '@shared/training/rep-range';
import { getSetFieldValue, setFieldUpdate } from '@shared/training/set-metrics';
import type { SetPrescription } from '@shared/training/set-prescription';
import { isCompositeMetric, SET_SPEC_TYPED_REGISTRY_KEYS } from '@shared/training/set-spec';
import { formatTempo, readTempo } from '@shared/training/tempo';
import { loadScale, type UnitSystem } from '@/lib/format';
import { metricText, parseMetricText } from './metric-text';

/**
 * Decides here only how a duration is typed: in minutes for an interval, as stored for a set.
 */
export type SetRowSemantics = 'set' | 'interval';

/**
 * A metric together with its conversion. Sets hold the stored number, and cells show the other.
 */
export interface SetColumn extends MetricFieldDef {
  toShown(stored: number): number | null;
  toStored(shown: number): number | null;
}

type LoadUnit = string | null | undefined;

const same = (value: number) => value;

export function toSetColumn(
  field: MetricFieldDef,
  semantics: SetRowSemantics,
  units: UnitSystem,
  loadUnit?: LoadUnit,
): SetColumn {
  if (field.key === 'weight') {
    // The scale's label becomes the column's unit. What remains of it has to supply `toShown` and
    // `toStored`.
    const { label: unit, ...scale } = loadScale(loadUnit, units);
    return { ...field, unit, ...scale };
  }
  // 270 stored seconds are shown as 4.5 minutes, and converted back when typed.
  if (field.key === 'duration' && semantics === 'interval')
    return { ...field, ...INTERVAL_MINUTES };
  // Shown as stored. Only pace gets another unit than its field's own.
  return { ...field, ...(field.key === 'pace' && { unit: '/km' }), toShown: same, toStored: same };
}

export const isCustomMetric = (key: string): boolean => !SET_SPEC_TYPED_REGISTRY_KEYS.includes(key);

/**
 * A metric without a typed field of its own is kept under its key in `customMetrics`, beside the
 * others there. Clearing one leaves its key with null.
 */
const withMetric = (set: SetPrescription, key: string, value: number | null): SetPrescription =>
  isCustomMetric(key)
    ? { ...set, customMetrics: { ...set.customMetrics, [key]: value } }
    : { ...set, ...setFieldUpdate(key, value, set) };

/** Takes one target over from `source` as it is stored, in all of its fields. */
export const withMetricOf = (
  set: SetPrescription,
  source: SetPrescription,
  key: string,
): SetPrescription => ({
  ...withMetric(set, key, getSetFieldValue(source, key)),
  ...(metricAcceptsRange(key) && { repsMin: source.repsMin, repsMax: source.repsMax }),
  ...(isCompositeMetric(key) && {
    tempoDown: source.tempoDown,
    pauseBottom: source.pauseBottom,
    tempoUp: source.tempoUp,
    pauseTop: source.pauseTop,
    extras: { ...set.extras, tempo: source.extras?.tempo },
    ...(source.customMetrics?.tempo !== undefined && {
      customMetrics: { ...set.customMetrics, tempo: source.customMetrics.tempo },
    }),
  }),
});

/**
 * An empty target skips the conversion, which takes only numbers.
 */
export function numberText(set: SetPrescription, column: SetColumn): string {
  const stored = getSetFieldValue(set, column.key);
  return metricText(column.key, stored === null ? null : column.toShown(stored));
}

/** Like the other readers below, it returns null for text that must not be stored. */
export function withNumberText(
  set: SetPrescription,
  column: SetColumn,
  text: string,
): SetPrescription | null {
  // Has to come before the parsing: a blank cell clears the target and still gives a set, while
  // null is kept for text that is refused.
  if (text.trim() === '') return withMetric(set, column.key, null);
  const typed = parseMetricText(column, text);
  return typed === null ? null : withMetric(set, column.key, column.toStored(typed));
}

export const repsText = (set: SetPrescription): string =>
  formatRepRange({
    reps: getSetFieldValue(set, 'reps'),
    min: set.repsMin ?? null,
    max: set.repsMax ?? null,
  });

/**
 * The bounds are written along with `reps` each time, so those of an earlier range don't outlive
 * the entry that replaces it.
 */
export function withRepsText(set: SetPrescription, text: string): SetPrescription | null {
  const range = parseRepRange(text);
  return (
    range && { ...withMetric(set, 'reps', range.reps), repsMin: range.min, repsMax: range.max }
  );
}

/** Another app may have left a notation in place of the phases, even as the number 3110. */
export function tempoText(set: SetPrescription): string {
  const notation = set.extras?.tempo;
  // The phases win, then a notation in text, then the compact number. With none of them the cell
  // is empty.
  return formatTempo(set) || (isText(notation) ? notation : String(set.customMetrics?.tempo ?? ''));
}

export function withTempoText(set: SetPrescription, text: string): SetPrescription | null {
  const phases = readTempo(text);
  if (!phases) return null;
  // Both older notations have to go. `tempoText` falls back to them when there are no phases, so a
  // cleared cell would show the old 3110 again.
  const { tempo: _notation, ...extras } = set.extras ?? {};
  const { tempo: _compact, ...customMetrics } = set.customMetrics ?? {};
  return { ...set, ...phases, extras, customMetrics };
}

/** A new row repeats the last one, but neither its note nor that it warms up or is filmed. */
export function nextRow(sets: readonly SetPrescription[]): SetPrescription {
  // Without any sets the new row is empty. The copy is shallow: nested values such as
  // `customMetrics` are the same objects as in the last set.
  const { notes: _n, isWarmup: _w, videoRequired: _v, ...targets } = sets.at(-1) ?? {};
  return targets;
}
