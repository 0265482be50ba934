/**
 * Holds the table of metrics that a set can track, with the label, unit, number type and limits of
 * each. Its row order is the order of columns: the list of keys is derived from it once, on
 * loading, and the lookup searches the same rows. A new row therefore reaches both.
 */
export interface MetricFieldDef {
  readonly key: string;
  /** English; used where no translation exists. */
  readonly label: string;
  readonly unit?: string;
  readonly type: 'decimal' | 'integer';
  readonly min?: number;
  readonly max?: number;
  readonly step?: number;
}

export const RPE_BOUNDS = { min: 1, max: 10, step: 0.5 } as const;

/** What a set can track, in the column order that the client app uses too. */
const METRIC_FIELDS: readonly MetricFieldDef[] = [
  { key: 'weight', label: 'Weight', unit: 'kg', type: 'decimal', min: 0 },
  { key: 'reps', label: 'Reps', type: 'integer', min: 0 },
  { key: 'rpe', label: 'RPE', type: 'decimal', ...RPE_BOUNDS },
  { key: 'rir', label: 'RIR', type: 'integer', min: 0, max: 10 },
  { key: 'tempo', label: 'Tempo', type: 'integer' },
  { key: 'duration', label: 'Duration', unit: 's', type: 'integer', min: 0 },
  { key: 'distance', label: 'Distance', unit: 'm', type: 'decimal', min: 0 },
  { key: 'pace', label: 'Pace', unit: 's/km', type: 'integer', min: 0 },
  { key: 'hr_zone', label: 'HR Zone', type: 'integer', min: 1, max: 5 },
  { key: 'power', label: 'Power', unit: 'W', type: 'integer', min: 0 },
  { key: 'calories', label: 'Calories', unit: 'kcal', type: 'integer', min: 0 },
  { key: 'rest', label: 'Rest', unit: 's', type: 'integer', min: 0 },
];

export const METRIC_FIELD_ORDER = METRIC_FIELDS.map((field) => field.key);

/**
 * Hands out the table itself, not a copy; only its type keeps callers from changing it.
 */
export const listAvailableMetricFields = (): readonly MetricFieldDef[] => METRIC_FIELDS;

/**
 * Undefined for a custom metric, for which metricFieldOf then builds a definition from the schema.
 */
export const metricFieldDef = (key: string): MetricFieldDef | undefined =>
  METRIC_FIELDS.find((field) => field.key === key);
