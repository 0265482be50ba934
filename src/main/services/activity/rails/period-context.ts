/*
 * Turns a requested period into the window, rows and target lookup that the comparison rail and
 * the period groups share, and offers the totals both compute from them. loadContext settles the
 * window first, refuses one that is too long, and then loads the rows for the days in its span.
 * trainingTotals and kcalSummary afterwards work on that context without reading again.
 */
import type { ComparisonRailArgs, PhaseOption } from '@shared/activity/comparison-rail';
import {
  type ComparisonWindow,
  resolveComparisonWindow,
} from '@shared/analytics/comparison-window';
import { nutritionTargetSummary } from '@shared/analytics/nutrition-target-summary';
import { compareText } from '@shared/core/compare-text';
import { finiteOrNull, sum } from '@shared/core/numbers';
import { dateOnly, eachDay, earlierDay } from '@shared/days/civil-day';
import { DEFAULT_PERIOD } from '@shared/days/timeframe';
import { valuesByDay } from '@shared/metrics/day-values';
import type { MetricDayValue } from '@shared/metrics/series';
import { makeNutritionTargetResolver } from '@shared/nutrition/nutrition-day';
import { isSessionCompleted } from '@shared/training/session-status';
import type { ClientFrame } from '../client-frame';
import { creditedActivity } from '../credited-activity';
import { storedOverrides } from '../schedule-reads';
import type { SessionRecords } from '../session-records';
import {
  type AdherenceBundle,
  type DayRange,
  loadAdherenceBundle,
  nutritionPlansOf,
} from './adherence-bundle';

/** Every day of a period is graded in one turn of the event loop, so a mistyped year must not get in. */
const MAX_PERIOD_DAYS = 3660;

/** What the comparison rail and the feed's groups are both computed from. */
export interface PeriodContext {
  readonly window: ComparisonWindow;
  /**
   * Set for either span, though its rows are loaded only for 'with previous'. Null when the window
   * has no period before it.
   */
  readonly previous: DayRange | null;
  readonly phases: readonly PhaseOption[];
  readonly bundle: AdherenceBundle;
  readonly records: SessionRecords;
  readonly activeEnergy: readonly MetricDayValue[];
  /**
   * Null on a day without a calorie target.
   */
  readonly kcalTargetOn: (day: string) => number | null;
}

/** `span` says which days will be queried, so that no others are read. */
export function loadContext(
  client: ClientFrame,
  { period = DEFAULT_PERIOD }: Pick<ComparisonRailArgs, 'period'>,
  records: SessionRecords,
  span: 'current' | 'with previous',
): PeriodContext {
  const phases = client.reader
    .rows('phases', { where: { user_id: client.userId, is_template: { not: true } } })
    .flatMap(({ id, name, ...phase }) => {
      // A phase without a valid start can't be placed in time and is dropped, while one without an
      // end is kept with null.
      const start_date = dateOnly(phase.start_date);
      return start_date
        ? { id, name: name ?? '', start_date, end_date: dateOnly(phase.end_date) }
        : [];
    })
    .sort((a, b) => compareText(b.start_date, a.start_date) || compareText(a.id, b.id));
  // The window is resolved against the last known day, which can lie before the client's today.
  // That day then plays the part of today in the grading.
  const window = resolveComparisonWindow(period, client.lastKnownDay, phases);
  // Has to come before the loads below, which work day by day. The previous period is checked too,
  // since it may be loaded as well.
  if (Math.max(window.length, window.prevLength) > MAX_PERIOD_DAYS) {
    throw new Error('The period is longer than ten years');
  }
  const { prevStart, prevEnd, end } = window;
  const previous = prevStart && prevEnd ? { start: prevStart, end: prevEnd } : null;
  const start =
    previous && span === 'with previous' ? earlierDay(previous.start, window.start) : window.start;
  // Used twice, for the card and for the targets: a plan of 1800 kcal that credits 80% of the
  // activity has a target of 2200 on a day with 500 kcal of it.
  const activeEnergy = creditedActivity(client, start, end);
  return {
    window,
    previous,
    phases,
    records,
    activeEnergy,
    bundle: loadAdherenceBundle(client, { start, end }),
    kcalTargetOn: makeNutritionTargetResolver(
      nutritionPlansOf(client),
      'calories',
      storedOverrides(client, 'nutrition', start, end),
      valuesByDay(activeEnergy),
    ),
  };
}

export function trainingTotals({ bundle, records }: PeriodContext, range: DayRange) {
  // isSessionCompleted decides, not the status alone: a session still 'in_progress' but with a
  // completed_at counts, a cancelled one doesn't.
  const completed = bundle.sessionsIn(range).filter(isSessionCompleted);
  // A missing or unreadable volume adds 0, as does a session without an entry in records, so
  // neither spoils the sum.
  return {
    sessions: completed.length,
    volumeKg: sum(completed.map((session) => finiteOrNull(session.total_volume_kg) ?? 0)),
    prCount: sum(completed.map(({ id }) => records.get(id)?.length ?? 0)),
  };
}

/** Of the days that are over: beside a whole day's target, a breakfast would look like fasting. */
export function kcalSummary(
  { bundle, kcalTargetOn, window: { today } }: PeriodContext,
  { start, end }: DayRange,
) {
  // Entries of 2050 kcal yesterday and 300 today give a mean of 2050.
  const days = eachDay(start, end).filter((day) => day < today);
  return nutritionTargetSummary(bundle.kcalByDay, kcalTargetOn, days);
}
