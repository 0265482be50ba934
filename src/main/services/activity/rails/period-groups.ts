/*
 * Splits a period into days, weeks or longer buckets and sums up each for the feed's group
 * headings. buildPeriodGroups loads one context without the previous period, and buildGroup grades
 * a bucket from it. For weeks, the server's calorie mean may take the place of the local one, and
 * source tells which was used.
 */
import {
  type ActivityPeriodGroupsArgs,
  type ActivityPeriodGroupsResult,
  type FeedPeriodGroup,
  granularityForLength,
} from '@shared/activity/period-groups';
import { finiteOrNull } from '@shared/core/numbers';
import { dateOnly } from '@shared/days/civil-day';
import { type SubPeriod, subPeriodsOf } from '@shared/days/sub-periods';
import { nutritionBandSide } from '@shared/nutrition/nutrition-band';
import type { ClientFrame } from '../client-frame';
import type { SessionRecords } from '../session-records';
import type { DayRange } from './adherence-bundle';
import { kcalSummary, loadContext, type PeriodContext, trainingTotals } from './period-context';

/** The server's mean calories by Monday. Its other figures know no contract, so they aren't used. */
function weeklyKcalMeans({ reader, userId }: ClientFrame, { start, end }: DayRange) {
  const weeks = reader.rows('client_weekly_summaries', {
    where: { user_id: userId, week_start: { gte: start, lte: end } },
    orderBy: { updated_at: 'asc' },
  });
  // Rows come in order of updated_at, and a later entry of a Map replaces an earlier one, so the
  // latest summary wins if a week has two. dateOnly lets summaries with a time in week_start be
  // found by day.
  return new Map(
    weeks.map((week) => [dateOnly(week.week_start), finiteOrNull(week.avg_calories_per_day)]),
  );
}

function buildGroup(
  context: PeriodContext,
  { completeWeek, ...bucket }: SubPeriod,
  weeklyKcal: number | null,
): FeedPeriodGroup {
  const { bundle, window } = context;
  const graded = bundle.adherenceForRange(bucket, window.today);
  // Adds what is due today. A bucket that ended before today would give the same result again, so
  // its grading is reused.
  const whole = bucket.end < window.today ? graded : bundle.adherenceForRange(bucket);
  const totals = trainingTotals(context, bucket);
  const kcal = kcalSummary(context, bucket);
  // The server's mean also counts the days without a target.
  const isComparable = kcal.avgCompared === kcal.avgActual;
  // For a complete week with a local mean of 2000 and a server mean of 2100, the group shows 2100.
  // A running week keeps its local mean.
  const rollup = completeWeek && isComparable ? weeklyKcal : null;
  const avgKcal = rollup ?? kcal.avgCompared;
  // Judged by the mean that is shown, while the hit days come from the local diary. Against a
  // target of 2000, a server mean of 2100 is outside the band although the one logged day, with
  // 2000, was a hit.
  const side = nutritionBandSide(avgKcal, kcal.avgTarget);
  // Nothing planned is given as null, not 0, and kcalWithinBand stays null when there is no side
  // to judge.
  return {
    ...bucket,
    sessionsCompleted: totals.sessions,
    sessionsPlanned: graded.training.planned || null,
    sessionsPlannedIncludingToday: whole.training.planned || null,
    volumeKg: totals.volumeKg,
    prCount: totals.prCount,
    avgKcal,
    avgTargetKcal: kcal.avgTarget,
    kcalWithinBand: side && side === 'within',
    kcalHitDays: kcal.hitDays,
    kcalBasisDays: kcal.basisDays,
    supplementTaken: graded.supplement.taken,
    supplementScheduled: graded.supplement.scheduled,
    supplementTakenIncludingToday: whole.supplement.taken,
    supplementScheduledIncludingToday: whole.supplement.scheduled,
    supplementPct: graded.supplement.pct,
    source: rollup === null ? 'local' : 'weekly_rollup',
  };
}

export function buildPeriodGroups(
  client: ClientFrame,
  args: Omit<ActivityPeriodGroupsArgs, 'clientUserId'>,
  records: SessionRecords,
): ActivityPeriodGroupsResult {
  const context = loadContext(client, args, records, 'current');
  const { window } = context;
  const granularity = args.granularity ?? granularityForLength(window.length);
  // Means are matched by bucket.start, so a bucket finds one only if it begins on the summary's
  // own day.
  const means = granularity === 'week' ? weeklyKcalMeans(client, window) : null;
  const groups = subPeriodsOf(window.start, window.end, granularity).map((bucket) =>
    buildGroup(context, bucket, means?.get(bucket.start) ?? null),
  );
  return { today: client.today, window, granularity, groups };
}
