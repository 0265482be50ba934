import type { ActivityDetailArgs } from '@shared/activity/activity-detail';
import type { ActivityFeedRow } from '@shared/activity/activity-feed';
import type { FeedPeriodGroup } from '@shared/activity/period-groups';
import { compareText } from '@shared/core/compare-text';
import { MEAL_TYPES, normalizeMealType } from '@shared/nutrition/meal-types';
import { joinFacts } from '@shared/text/join-facts';
import type { TFunction } from 'i18next';
import { shortDays } from '@/lib/figures';
import { formatDayRange, formatNumber } from '@/lib/period-captions';
import type { MetricCaptions } from '../hooks/use-metric-captions';

function placeInMoment({ type, payload }: ActivityFeedRow): string {
  if (type === 'body_metric') return payload.metric_key;
  if (type === 'nutrition_meal')
    return String(MEAL_TYPES.indexOf(normalizeMealType(payload.meal_type)));
  return '';
}

/** What shares a moment, as a day's meals do, would otherwise stand in the order of its ids. */
const inOrder = (a: ActivityFeedRow, b: ActivityFeedRow) =>
  compareText(b.sort_ts, a.sort_ts) || compareText(placeInMoment(a), placeInMoment(b));

/** A row outside every group is left out: no header has counted it. */
export const groupFeedRows = (
  rows: readonly ActivityFeedRow[],
  groups: readonly FeedPeriodGroup[],
) =>
  groups.map((group) => ({
    group,
    rows: rows.filter(({ day }) => group.start <= day && day <= group.end).sort(inOrder),
  }));

export const isWeekGroup = (group: FeedPeriodGroup): boolean =>
  group.granularity === 'week' && group.isoWeek !== null;

export const groupTitle = (group: FeedPeriodGroup, t: TFunction, locale: string): string =>
  isWeekGroup(group)
    ? t('clients.cockpit.group.week', { week: group.isoWeek })
    : formatDayRange(group.start, group.end, locale);

/**
 * The figures up to the energy, which may bear a mark, and those after it. One without a basis is
 * left out, never written as 0.
 */
export function groupSummary(
  group: FeedPeriodGroup,
  t: TFunction,
  locale: string,
): [upToEnergy: string, rest: string] {
  const { sessionsCompleted, sessionsPlanned, prCount, avgKcal, avgTargetKcal } = group;
  const energy = (avg: string) =>
    avgTargetKcal === null
      ? t('clients.cockpit.group.kcal', { avg })
      : t('clients.cockpit.group.kcalVsTarget', {
          avg,
          target: formatNumber(avgTargetKcal, locale),
        });
  const upToEnergy = joinFacts(
    (sessionsCompleted > 0 || sessionsPlanned !== null) &&
      t('clients.domains.workout.completedSessionsCount', { count: sessionsCompleted }),
    sessionsPlanned !== null &&
      t('clients.domains.workout.plannedTrainingDaysCount', { count: sessionsPlanned }),
    prCount > 0 && t('clients.cockpit.group.prs', { count: prCount }),
    avgKcal !== null && energy(formatNumber(avgKcal, locale)),
  );
  const { supplementPct, supplementTaken: done, supplementScheduled: count } = group;
  const doses = supplementPct === null ? '' : t('clients.cockpit.group.doses', { done, count });
  return [upToEnergy, upToEnergy && doses ? ` · ${doses}` : doses];
}

/**
 * The row's own text, but for measurements, also those of a habit, goals and a session's volume: only
 * this side knows the viewer's system and the units of a company's own metrics.
 */
export function rowSubtitle(row: ActivityFeedRow, metricOf: MetricCaptions): string | null {
  if (row.type === 'goal_created' || row.type === 'goal_completed') {
    if (row.subtitle === null) return null;
    const { format } = metricOf('', row.payload.unit);
    const [from, sign] =
      row.type === 'goal_created'
        ? [row.payload.start_value, '→']
        : [row.payload.current_value, '/'];
    return `${format(from)} ${sign} ${format(row.payload.target_value)}`;
  }
  if (row.type === 'workout_session') {
    const volume = metricOf('total_volume_kg', 'kg').format(row.payload.total_volume_kg ?? 0, 0);
    return row.subtitle?.replace(/[\d.,]+ kg/, volume) ?? null;
  }
  if (row.type === 'habit_checkin' && row.payload.value_number !== null)
    return metricOf('', row.payload.unit).format(row.payload.value_number);
  if (row.type !== 'body_metric' || row.payload.value_number === null) return row.subtitle;
  const { metric_key, value_number, rolling_avg_7d: mean } = row.payload;
  const { format } = metricOf(metric_key);
  return joinFacts(format(value_number), mean !== null && `Ø${shortDays(7)} ${format(mean)}`);
}

/** Null for a row that has nothing beyond its payload. */
export function detailArgsOf(
  { type, payload }: ActivityFeedRow,
  clientUserId: string,
): ActivityDetailArgs | null {
  switch (type) {
    case 'workout_session':
      return { clientUserId, type, key: payload.session_id };
    case 'nutrition_meal':
      return { clientUserId, type, key: payload.entry_date, slot: payload.meal_type };
    case 'supplement_day':
      return { clientUserId, type, key: payload.scheduled_date };
    case 'body_metric':
      return { clientUserId, type, key: payload.metric_key };
    default:
      return null;
  }
}

/** The plain fields, so that one added later shows up by itself. An id tells a reader nothing. */
export const readableFields = (
  payload: object,
): [name: string, value: string | number | boolean][] =>
  Object.entries(payload).filter(
    ([name, value]) =>
      value !== undefined && value !== '' && typeof value !== 'object' && !/(^|_)id$/.test(name),
  );
