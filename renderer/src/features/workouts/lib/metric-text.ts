import { parseMinutesSeconds } from '@shared/text/clock-text';
import { durationSecondsToMinutes, formatPace, readPace } from '@shared/training/activity-units';
import type { MetricFieldDef } from '@shared/training/metric-fields';
import { formatInputNumber, parseInputNumber } from '@/lib/format';

/** A metric's number, in the unit of its field, as every field for it holds it. */
export const metricText = (key: string, value: number | null): string =>
  key === 'pace' ? formatPace(value) : formatInputNumber(value);

/** The way back: null for what the field can't hold, such as a rest of 1,5, which is meant in minutes. */
export function parseMetricText(
  { key, unit, type, min, max }: MetricFieldDef,
  text: string,
): number | null {
  if (key === 'pace') return readPace(text);
  const clock = text.includes(':') ? parseMinutesSeconds(text) : null;
  if (clock !== null && unit === 's') return clock;
  if (clock !== null && unit === 'min') return durationSecondsToMinutes(clock);
  return parseInputNumber(text, { min, max, step: type === 'integer' ? 1 : 'any' });
}
