import {
  CLIENT_ANALYTICS_DAYS,
  type ClientAnalytics,
  type CommunicationAnalytics,
  type GoalAnalytics,
  type ProgressMetricTrend,
  type WorkoutAnalytics,
} from '@shared/analytics/client-analytics';
import { sessionCompletion } from '@shared/analytics/session-completion';
import { roundTo } from '@shared/core/numbers';
import type { TFunction } from 'i18next';
import { formatNumber, formatPercent, formatUpTo, NO_VALUE } from '@/lib/format';

/** A change that rounds to nothing has no direction. */
export function signedPercent(change: number): string {
  const size = roundTo(Math.abs(change), 1);
  const sign = change < 0 ? '−' : '+';
  return `${size === 0 ? '' : sign}${formatNumber(size, 1)}%`;
}

/** By how much a metric has changed; from 0 on in its own unit. */
export const sizeOfChange = ({ startValue, change, changePercent }: ProgressMetricTrend): string =>
  startValue === 0 ? formatUpTo(Math.abs(change), 1) : `${formatNumber(changePercent, 1)}%`;

export function completionTile(t: TFunction, workout: WorkoutAnalytics) {
  const { begun, rate } = sessionCompletion(workout);
  return {
    label: t('analytics.sessionCompletion.label'),
    value: formatPercent(rate),
    hint: t('analytics.sessionCompletion.hint', { count: begun }),
  };
}

/** The share of goals that are completed; a dash while there are none. */
export const goalCompletion = ({
  totalGoals,
  completionRate,
}: Pick<GoalAnalytics['summary'], 'totalGoals' | 'completionRate'>): string =>
  formatPercent(totalGoals > 0 ? completionRate : null);

/** Zero stands for no answer at all, so the quickest one takes a tenth of an hour. */
export const responseTime = (hours: number): string =>
  hours > 0 ? `${formatNumber(Math.max(hours, 0.1), 1)} h` : NO_VALUE;

/** How quickly either side answers. */
export const responseFigures = ({ messages, engagement }: CommunicationAnalytics) => ({
  client: formatPercent(engagement.clientResponsiveness),
  trainer: formatPercent(engagement.trainerResponseRate),
  time: responseTime(messages.avgResponseTime),
});

export const engagementScore = ({ engagement }: Pick<ClientAnalytics, 'engagement'>): string =>
  engagement.hasData ? String(Math.round(engagement.score)) : NO_VALUE;

/** Today's entry may still be to come, so a run of one day less fills the counted days and may be longer. */
const LONGEST_RUN = CLIENT_ANALYTICS_DAYS - 1;

export const streakDays = (days: number): string =>
  days < LONGEST_RUN ? String(days) : `${LONGEST_RUN}+`;

/** Days in a row with a measurement. The progress summary's own streak counts entries, not days. */
export const trackingStreakDays = (streaks: ClientAnalytics['streaks']): string =>
  streakDays(streaks.find(({ type }) => type === 'progress-tracking')?.current ?? 0);
