/** The stored form of a set, as agreed with the mobile apps and the server. */

interface WireField<Kind, Slot> {
  readonly key: string;
  /** The accepted spellings, strongest first. Only `key` is ever written. */
  readonly read: readonly string[];
  readonly kind: Kind;
  readonly ts: Slot;
  /** The metric that edits this field. */
  readonly registry?: string;
}

/** Older writers stored a field under the name of its slot. */
const field = <Kind extends 'int' | 'double' | 'string' | 'bool', Slot extends string>(
  key: string,
  kind: Kind,
  ts: Slot,
  registry?: string,
): WireField<Kind, Slot> => ({ key, read: key === ts ? [key] : [key, ts], kind, ts, registry });

/** In the order in which every writer emits them, so that equal targets give equal bytes. */
export const SET_SPEC_WIRE_FIELDS = [
  field('reps', 'int', 'reps', 'reps'),
  field('reps_min', 'int', 'repsMin'),
  field('reps_max', 'int', 'repsMax'),
  field('weight_kg', 'double', 'weightKg', 'weight'),
  field('rest_seconds', 'double', 'restSeconds', 'rest'),
  field('expected_rpe', 'double', 'expectedRPE', 'rpe'),
  field('tempo_down', 'int', 'tempoDown'),
  field('pause_bottom', 'int', 'pauseBottom'),
  field('tempo_up', 'int', 'tempoUp'),
  field('pause_top', 'int', 'pauseTop'),
  field('duration_seconds', 'double', 'duration', 'duration'),
  field('distance_m', 'double', 'distance', 'distance'),
  // A bare `calories` is a flat twin, not a spelling.
  { ...field('calories_kcal', 'double', 'calories', 'calories'), read: ['calories_kcal'] },
  field('notes', 'string', 'notes'),
  field('is_warmup', 'bool', 'isWarmup'),
  field('is_amrap', 'bool', 'isAmrap'),
  field('is_dropset', 'bool', 'isDropset'),
  field('is_failure', 'bool', 'isFailure'),
  field('is_rest_pause', 'bool', 'isRestPause'),
  field('video_required', 'bool', 'videoRequired'),
] as const;

export type SetWireField = (typeof SET_SPEC_WIRE_FIELDS)[number];
export type NumberSlot = Extract<SetWireField, { kind: 'int' | 'double' }>['ts'];
export type FlagSlot = Extract<SetWireField, { kind: 'bool' }>['ts'];

/** In precedence order: older authors may have set several flags. */
export const SET_SPEC_SET_TYPES = [
  { key: 'amrap', flag: 'is_amrap', de: 'AMRAP', en: 'AMRAP' },
  { key: 'dropset', flag: 'is_dropset', de: 'Dropsatz', en: 'Drop set' },
  { key: 'rest_pause', flag: 'is_rest_pause', de: 'Rest-Pause', en: 'Rest-pause' },
  { key: 'failure', flag: 'is_failure', de: 'Bis Muskelversagen', en: 'To failure' },
  { key: 'warmup', flag: 'is_warmup', de: 'Aufwärmsatz', en: 'Warm-up set' },
  { key: 'normal', flag: '', de: 'Normal', en: 'Normal' },
] as const;

export const SET_SPEC_RANGES = [
  { registry: 'reps', base: 'reps', min: 'reps_min', max: 'reps_max' },
] as const;

export const setSpecRangeFor = (registryKey: string) =>
  SET_SPEC_RANGES.find((range) => range.registry === registryKey);

/** Metrics that are shown as one value and stored as several keys. */
export const SET_SPEC_COMPOSITE_METRICS = [
  { registry: 'tempo', parts: ['tempo_down', 'pause_bottom', 'tempo_up', 'pause_top'] },
] as const;

export const isCompositeMetric = (key: string): boolean =>
  SET_SPEC_COMPOSITE_METRICS.some((metric) => metric.registry === key);

/** Any other metric key is a custom metric. */
export const SET_SPEC_TYPED_REGISTRY_KEYS: readonly string[] = [
  ...SET_SPEC_WIRE_FIELDS,
  ...SET_SPEC_COMPOSITE_METRICS,
].flatMap(({ registry }) => registry ?? []);

/** Bare metric keys that other authors write instead of the stored key; read as custom metrics. */
export const SET_SPEC_FLAT_TWIN_KEYS: readonly string[] = SET_SPEC_WIRE_FIELDS.flatMap(
  ({ registry, read }) =>
    registry && read.every((spelling) => spelling !== registry) ? registry : [],
);

const RESERVED_SET_KEYS: ReadonlySet<string> = new Set([
  ...SET_SPEC_WIRE_FIELDS.flatMap(({ read }) => read),
  'customMetrics',
  'custom_metrics',
  'metrics',
  'fields',
]);

/** A key with a fixed meaning in a stored set, which no custom metric may take. */
export const isReservedSetKey = (key: string): boolean => RESERVED_SET_KEYS.has(key);
