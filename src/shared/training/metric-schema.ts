/** Which metrics an exercise tracks, and the columns that follow from that. */

import { isRecord, isText } from '../core/guards';
import { jsonRecord } from '../core/json-column';
import { titleCaseKey } from '../text/title-case-key';
import { METRIC_FIELD_ORDER, type MetricFieldDef, metricFieldDef } from './metric-fields';
import type { ExercisePrescription } from './prescription';
import { setCarriesMetric } from './set-metrics';
import type { SetPrescription } from './set-prescription';
import { isReservedSetKey } from './set-spec';

type Keys = readonly string[];

export const DEFAULT_METRIC_KEYS: Keys = ['weight', 'reps'];

function entriesOf(schema: unknown): readonly unknown[] {
  const { fields, metrics } = jsonRecord(schema);
  return [fields, metrics].find(Array.isArray) ?? [];
}

/** What a schema says about its metrics, such as the unit of a custom one. */
const detailsIn = (schema: unknown) => entriesOf(schema).filter(isRecord);

/** A key keeps what `stored`, an earlier schema, says about it. */
export function buildMetricsSchema(keys: Keys, stored?: unknown) {
  const details = detailsIn(stored);
  return { fields: keys.map((key) => ({ ...details.find((entry) => entry.key === key), key })) };
}

/** The schema of one entry's sets: a prescription's own word on a metric goes before the exercise's. */
export const entryMetricsSchema = (
  keys: Keys,
  { metricFieldDefs }: ExercisePrescription,
  exerciseSchema: unknown,
) => ({
  fields: buildMetricsSchema(keys, exerciseSchema).fields.map((field) => ({
    ...field,
    ...metricFieldDefs?.[field.key],
  })),
});

/** Takes JSON text or an object, with rich `fields` or terse `metrics`. */
export function extractMetricKeys(schema: unknown): string[] {
  const keys = entriesOf(schema).map((entry) => (isRecord(entry) ? entry.key : entry));
  return [...new Set(keys.filter(isText))].filter(Boolean);
}

/** The registry wins over a schema's own label and unit: stored values are in its units. */
export function metricFieldOf(key: string, schema: unknown): MetricFieldDef {
  const { label, unit } = detailsIn(schema).find((entry) => entry.key === key) ?? {};
  return (
    metricFieldDef(key) ?? {
      key,
      label: isText(label) ? label : titleCaseKey(key),
      type: 'decimal',
      ...(isText(unit) && { unit }),
    }
  );
}

const rankOf = (key: string) =>
  METRIC_FIELD_ORDER.includes(key) ? METRIC_FIELD_ORDER.indexOf(key) : METRIC_FIELD_ORDER.length;

/** The schema's columns, and one for every known metric that a set carries beyond them. */
export function resolveEditorMetricFields(
  schema: unknown,
  sets: readonly SetPrescription[],
): MetricFieldDef[] {
  const carried = METRIC_FIELD_ORDER.filter((key) =>
    sets.some((set) => setCarriesMetric(set, key)),
  );
  return [...new Set([...resolveEffectiveMetricKeys(null, null, schema), ...carried])]
    .sort((a, b) => rankOf(a) - rankOf(b))
    .map((key) => metricFieldOf(key, schema));
}

export const resolveMetricFields = (schema: unknown): MetricFieldDef[] =>
  resolveEditorMetricFields(schema, []);

/** An empty level makes no selection; it never means that nothing is tracked. */
export const resolveEffectiveMetricKeys = (
  prescriptionKeys: Keys | null | undefined,
  clientOverrideKeys: Keys | null | undefined,
  exerciseSchema: unknown,
): Keys =>
  [prescriptionKeys, clientOverrideKeys, extractMetricKeys(exerciseSchema)].find(
    (keys) => keys?.length,
  ) ?? DEFAULT_METRIC_KEYS;

export const normalizeMetricKey = (raw: string): string =>
  raw
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '_')
    .replace(/^_|_$/g, '');

/** Custom metrics are stored flat, so `weight_kg` or `notes` would collide with the set's own. */
export const isUsableMetricKey = (key: string): boolean =>
  key !== '' && (metricFieldDef(key) !== undefined || !isReservedSetKey(key));
