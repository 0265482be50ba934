/** How the server's sleep components are written and filled. */
import { formatTimeOfDay } from '@shared/days/time-of-day';
import {
  type InsightsSleepComponent,
  SLEEP_COMPONENT_CONSISTENCY,
  SLEEP_COMPONENT_EFFICIENCY,
  SLEEP_STATE_CALIBRATING,
} from '@shared/insights/recovery';
import { formatWithUnits } from '@shared/text/clock-text';
import { formatFixed } from '@/lib/format';

const DAY_MINUTES = 1440;

type Edges = Pick<InsightsSleepComponent, 'unit' | 'band_lower' | 'band_upper'>;

/** 7 h 20 min */
export const formatSleepMinutes = (minutes: number): string => formatWithUnits(minutes);

/** Minutes after midnight, also below zero or past a day, as "23:20". */
export function formatClockMinutes(minutes: number): string {
  const ofDay = ((Math.round(minutes) % DAY_MINUTES) + DAY_MINUTES) % DAY_MINUTES;
  return formatTimeOfDay({ hour: Math.floor(ofDay / 60), minute: ofDay % 60 });
}

/** Consistency has no fill: that would need a threshold, and the rows set none. */
export function sleepComponentFill(c: InsightsSleepComponent): number | null {
  if (c.state === SLEEP_STATE_CALIBRATING || c.component === SLEEP_COMPONENT_CONSISTENCY)
    return null;
  if (c.component === SLEEP_COMPONENT_EFFICIENCY) return c.value / 100;
  return c.reference > 0 ? Math.min(1, c.value / c.reference) : null;
}

const edgesDiffer = (c: Edges, decimals: number): boolean =>
  formatFixed(c.band_lower, decimals) !== formatFixed(c.band_upper, decimals);

export const sleepDisplayDecimals = (c: Edges): 0 | 1 =>
  c.unit === 'pct' && !edgesDiffer(c, 0) ? 1 : 0;

/** A placement that the reader can't check against the printed figures is not claimed. */
export const sleepBandDistinguishable = (c: Edges): boolean =>
  edgesDiffer(c, sleepDisplayDecimals(c));
