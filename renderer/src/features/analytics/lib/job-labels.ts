/*
 * Puts analysis jobs into words: the name of a job's type, its age, and a time series as a unit
 * and plain values. The functions keep no state; the caller hands in the translator and, for the
 * age, the present time. Types and units outside the two lists are given back as they came.
 */
import type { MetricTimeSeries } from '@shared/analytics/job-results';
import { isOneOf } from '@shared/core/guards';
import { metricUnitFor } from '@shared/metrics/catalogue';
import type { TFunction } from 'i18next';

const NAMED_TYPES = ['correlation', 'trend', 'dashboard', 'cohort', 'funnel'] as const;

export const jobTypeName = (t: TFunction, type: string): string =>
  isOneOf(NAMED_TYPES, type) ? t(`analytics.jobPanel.type.${type}`) : type;

/** Empty when the time is unknown. Hours are the largest unit. */
export function jobAge(t: TFunction, createdAt: string | undefined, now: number): string {
  // Without a time the parse gives NaN, which passes through `floor` and `max` to the check below.
  // A time in the future counts as 0 seconds.
  const seconds = Math.max(0, Math.floor((now - Date.parse(createdAt ?? '')) / 1000));
  if (Number.isNaN(seconds)) return '';
  if (seconds < 60) return t('analytics.jobPanel.secondsAgo', { count: seconds });
  const minutes = Math.floor(seconds / 60);
  if (minutes < 60) return t('analytics.jobPanel.minutesAgo', { count: minutes });
  return t('analytics.jobPanel.hoursAgo', { count: Math.floor(minutes / 60) });
}

const WORDED_UNITS = ['sessions', 'doses', 'days'] as const;

/** A count has no unit, although older results carry an English word as one. */
export function seriesUnit(t: TFunction, { metricKey, unit }: MetricTimeSeries): string {
  // Compared with '' and not by truthiness, so that a metric without a catalogue entry still shows
  // the unit of its own result.
  if (metricUnitFor(metricKey) === '') return '';
  return isOneOf(WORDED_UNITS, unit) ? t(`analytics.explorer.units.${unit}`) : unit;
}

/** Oldest first. */
export const seriesValues = ({ buckets }: MetricTimeSeries): number[] =>
  Object.entries(buckets)
    .sort(([a], [b]) => (a < b ? -1 : 1))
    .map(([, value]) => value);
