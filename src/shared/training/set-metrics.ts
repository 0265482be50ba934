/** Access to a set's targets by metric key, whether they have a slot or are custom metrics. */

import { isFiniteNumber, isText, type UnknownRecord } from '../core/guards';
import { activityTypeHasDistance } from './activity-catalogue';
import { metricFieldDef } from './metric-fields';
import { outsideProgram, parsePrescription, serializePrescription } from './prescription';
import type { SetPrescription } from './set-prescription';
import { type NumberSlot, SET_SPEC_COMPOSITE_METRICS, SET_SPEC_WIRE_FIELDS } from './set-spec';

const NUMBER_FIELDS = SET_SPEC_WIRE_FIELDS.filter(
  (field) => field.kind === 'int' || field.kind === 'double',
);

const slotOf = (key: string): NumberSlot | undefined =>
  NUMBER_FIELDS.find((field) => field.registry === key)?.ts;

/** Falls back to the bare key that other authors write in place of the stored one. */
export function getSetFieldValue(set: SetPrescription, key: string): number | null {
  const slot = slotOf(key);
  return [slot && set[slot], set.customMetrics?.[key]].find(isFiniteNumber) ?? null;
}

/** To be merged into the set. Empty for a custom metric, which the editor writes directly. */
export function setFieldUpdate(
  key: string,
  value: number | null,
  currentSet?: SetPrescription,
): SetPrescription {
  const slot = slotOf(key);
  if (!slot) return {};
  // A stale bare twin would show through again as soon as the slot is cleared.
  const { [key]: twin, ...customMetrics } = currentSet?.customMetrics ?? {};
  return { [slot]: value, ...(twin !== undefined && { customMetrics }) };
}

/** What is left of an entry that is trained in another way: no load, speed or seat height of one's own. */
export function withoutLoads(stored: unknown, activityType?: string | null): UnknownRecord {
  const prescription = parsePrescription(stored);
  const sets = prescription.sets.map(({ weightKg: _, customMetrics = {}, ...set }) => {
    if (!activityTypeHasDistance(activityType)) delete set.distance;
    const { weight: _twin, pace: _pace, power: _power, ...others } = customMetrics;
    const known = Object.entries(others).filter(([key]) => metricFieldDef(key));
    return { ...set, customMetrics: Object.fromEntries(known) };
  });
  return outsideProgram(serializePrescription({ ...prescription, sets }));
}

export function getSetCompositeParts(set: SetPrescription, key: string): (number | null)[] | null {
  const composite = SET_SPEC_COMPOSITE_METRICS.find((metric) => metric.registry === key);
  if (!composite) return null;
  return composite.parts.map((part) => {
    const slot = NUMBER_FIELDS.find((field) => field.key === part)?.ts;
    return (slot && set[slot]) ?? null;
  });
}

export function setCarriesMetric(set: SetPrescription, key: string): boolean {
  if (getSetFieldValue(set, key) !== null || Object.hasOwn(set.customMetrics ?? {}, key)) {
    return true;
  }
  const parts = getSetCompositeParts(set, key);
  // The mobile editor stores a tempo as its notation, such as "3-1-1-0".
  return parts !== null && (parts.some((part) => part !== null) || isText(set.extras?.[key]));
}
