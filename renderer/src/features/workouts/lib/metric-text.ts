import { formatPace, readPace } from '@shared/training/activity-units';
import type { MetricFieldDef } from '@shared/training/metric-fields';
import { formatInputNumber, parseInputNumber } from '@/lib/format';

/** A metric's number, in the unit of its field, as every field for it holds it. */
export const metricText = (key: string, value: number | null): string =>
  key === 'pace' ? formatPace(value) : formatInputNumber(value);

/** The way back: null for what the field can't hold, such as a rest of 1,5, which is meant in minutes. */
export const parseMetricText = (
  { key, type, min, max }: MetricFieldDef,
  text: string,
): number | null =>
  key === 'pace'
    ? readPace(text)
    : parseInputNumber(text, { min, max, step: type === 'integer' ? 1 : 'any' });
