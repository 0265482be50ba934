import { isRecord, isText, type UnknownRecord } from '../core/guards';
import { jsonRecord } from '../core/json-column';
import {
  deserializeSetPrescription,
  type SetPrescription,
  serializeSetPrescription,
} from './set-prescription';

/**
 * What a trainer prescribes for one entry of a workout. The mobile apps and the server write the
 * same JSON with keys of their own, so reading is tolerant and writing keeps what it doesn't know.
 */
export interface ExercisePrescription {
  readonly sets: readonly SetPrescription[];
  readonly supersetId?: string;
  readonly customName?: string;
  /** Overrides which metrics the entry tracks. */
  readonly metricKeys?: readonly string[];
  /** What a rich override said about a key, such as its unit. */
  readonly metricFieldDefs?: Readonly<Record<string, UnknownRecord>>;
  readonly extras?: UnknownRecord;
}

const RESERVED_ROOT_KEYS = new Set([
  'sets',
  'supersetId',
  'superset_id',
  'customName',
  'custom_name',
  'metrics',
  'fields',
]);

const MAX_FLAT_SETS = 20;

const withoutReserved = (root: UnknownRecord): UnknownRecord =>
  Object.fromEntries(Object.entries(root).filter(([key]) => !RESERVED_ROOT_KEYS.has(key)));

const hasKeys = (record: UnknownRecord) => Object.keys(record).length > 0;

function readSets(root: UnknownRecord): { sets: SetPrescription[]; extras: UnknownRecord } {
  const { sets } = root;
  const rest = withoutReserved(root);
  if (Array.isArray(sets)) return { sets: sets.map(deserializeSetPrescription), extras: rest };
  if (typeof sets !== 'number' || !(sets >= 1)) return { sets: [], extras: rest };

  // The legacy flat shape: a count of sets, with their common targets beside it.
  const { extras = {}, ...template } = deserializeSetPrescription(rest);
  const length = Math.min(Math.floor(sets), MAX_FLAT_SETS);
  return { sets: Array.from({ length }, () => structuredClone(template)), extras };
}

function readMetricOverride({ fields, metrics }: UnknownRecord) {
  const metricKeys: string[] = [];
  const definitions: [string, UnknownRecord][] = [];
  if (Array.isArray(fields)) {
    for (const { key, ...data } of fields.filter(isRecord)) {
      if (!isText(key)) continue;
      metricKeys.push(key);
      if (hasKeys(data)) definitions.push([key, data]);
    }
  } else if (Array.isArray(metrics)) {
    metricKeys.push(
      ...metrics.map((entry) => (isRecord(entry) ? entry.key : entry)).filter(isText),
    );
  }
  return {
    ...(metricKeys.length > 0 && { metricKeys }),
    ...(definitions.length > 0 && { metricFieldDefs: Object.fromEntries(definitions) }),
  };
}

/** Never fails: whatever is malformed reads as empty. */
export function parsePrescription(stored: unknown): ExercisePrescription {
  const root = jsonRecord(stored);
  const { sets, extras } = readSets(root);
  const supersetId = [root.supersetId, root.superset_id].find(isText);
  const customName = [root.customName, root.custom_name].find(isText);
  return {
    sets,
    ...(supersetId !== undefined && { supersetId }),
    ...(customName !== undefined && { customName }),
    ...readMetricOverride(root),
    ...(hasKeys(extras) && { extras }),
  };
}

/** What is stored of an entry that no longer stands in its program's place, such as a copy. */
export function outsideProgram(stored: UnknownRecord): UnknownRecord {
  const { program_context: _program, ...prescription } = stored;
  return prescription;
}

function writeMetricOverride({ metricKeys = [], metricFieldDefs = {} }: ExercisePrescription) {
  if (metricKeys.length === 0) return {};
  const fields = metricKeys.map((key) => ({ key, ...metricFieldDefs[key] }));
  const hasData = fields.some((field) => Object.keys(field).length > 1);
  return hasData ? { fields } : { metrics: [...metricKeys] };
}

export function serializePrescription(prescription: ExercisePrescription): Record<string, unknown> {
  const { sets, supersetId, customName, extras = {} } = prescription;
  return {
    ...withoutReserved(extras),
    sets: sets.map(serializeSetPrescription),
    ...(supersetId && { supersetId }),
    ...(customName && { customName }),
    ...writeMetricOverride(prescription),
  };
}
