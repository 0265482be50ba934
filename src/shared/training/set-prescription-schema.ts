import { z } from 'zod';
import { metricFieldDef } from './metric-fields';
import { SET_SPEC_WIRE_FIELDS, type SetWireField } from './set-spec';

/** What the column of a metric takes. */
export function targetSchema(metric: string) {
  const { type, min = 0, max = 1_000_000 } = metricFieldDef(metric) ?? {};
  return (type === 'decimal' ? z.number() : z.int()).min(min).max(max).nullish();
}

export function setFieldSchema({ kind, registry = 'reps' }: SetWireField) {
  if (kind === 'bool') return z.boolean().optional();
  return kind === 'string' ? z.string().optional() : targetSchema(registry);
}

/** Validates one set in a form. Loose, so that what the form doesn't edit survives. */
export const setPrescriptionSchema = z.looseObject(
  Object.fromEntries(SET_SPEC_WIRE_FIELDS.map((field) => [field.ts, setFieldSchema(field)])),
);
