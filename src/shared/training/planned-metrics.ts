/*
 * Turns the numeric targets of a stored metrics bag into short text hints, in the order of the
 * bag's keys.
 */
import { isFiniteNumber } from '../core/guards';
import { jsonRecord } from '../core/json-column';
import { titleCaseKey } from '../text/title-case-key';
import { metricFieldDef } from './metric-fields';

export type MetricValueRenderer = (
  key: string,
  value: number,
  unit: string | undefined,
) => { readonly value: number | string; readonly unit?: string };

/**
 * `describePlannedMetrics` leaves these keys out, so that their values are not shown twice.
 */
export const SHOWN_IN_OWN_COLUMN: ReadonlySet<string> = new Set(['reps', 'weight', 'rpe', 'rest']);

/** The targets of a non-strength set as hints, such as "Distance 400 m". */
export function describePlannedMetrics(
  bag: unknown,
  labelFor: (key: string, fallback: string) => string = (_key, fallback) => fallback,
  render: MetricValueRenderer = (_key, value, unit) => ({ value, unit }),
): string[] {
  return Object.entries(jsonRecord(bag)).flatMap(([key, target]) => {
    if (SHOWN_IN_OWN_COLUMN.has(key) || !isFiniteNumber(target)) return [];
    const field = metricFieldDef(key);
    const label = labelFor(key, field?.label ?? titleCaseKey(key));
    // The unit comes from the renderer's result, not from the field: one that converts a value
    // must return the new unit, and one that returns none drops it.
    const { value, unit } = render(key, target, field?.unit);
    return [unit ? `${label} ${value} ${unit}` : `${label} ${value}`];
  });
}
