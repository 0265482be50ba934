/** Lays a client's goals over the measurements of the metrics that they are linked to. */

import { dateOnly } from '@shared/days/civil-day';
import type { ClientDay } from '@shared/days/client-day';
import { dayTargetFor } from '@shared/goals/day-target';
import { isOnPace } from '@shared/goals/pace';
import {
  followedKeys,
  goalReadings,
  goalStartDay,
  isGoalConsentLocked,
  isGoalInProgress,
  isRaceGoal,
  proximityOf,
  wholePercent,
} from '@shared/goals/progress';
import type {
  GoalProgressBridge,
  GoalProgressBridgeResult,
  GoalProgressFlagType,
} from '@shared/goals/progress-bridge';
import { dailyAggFor, metricIsMeasured, metricUnitFor } from '@shared/metrics/catalogue';
import { isDailyMirrorKey } from '@shared/metrics/daily-mirror';
import { allKeysFor } from '@shared/metrics/keys';
import type { TableRow } from '@shared/sdk/table-row';
import type { JobReads } from '../job-reads';
import { readSubject } from './consistency-rows';
import { type ProgressEntry, readProgressEntries, valuesOverTime } from './progress-entries';
import { calendarDaysSince, startOfLastDays, windowDaysOf } from './time-spans';

/**
 * Exactly 14 silent days still pass; the flag appears from the 15th.
 */
const STALE_AFTER_DAYS = 14;
const RECENT_VALUES = 20;

const MESSAGES: Readonly<Record<GoalProgressFlagType, string>> = {
  'on-track': 'On track to reach the target by the deadline',
  'goal-exceeded': 'The target has been reached',
  'off-pace': 'The current trend misses the target by the deadline',
  'no-recent-data': 'No recent measurements',
  'no-linked-metrics': 'No metric is linked to this goal',
  'manual-only': 'Progress is entered by hand',
};

type Goal = TableRow<'client_goals'>;

/** How the entries of a linked metric name it: by any spelling of its key, or by the company's metric. */
interface MetricLink {
  /**
   * The key as the goal names it, which may also be the id of a company metric.
   */
  readonly key: string;
  readonly keys: readonly string[];
  readonly ids: readonly string[];
  readonly unit: string | null | undefined;
}

/**
 * A company can have several metrics for one key, and all their ids are collected. The catalogue's
 * unit wins; the first matching company metric supplies one only where the catalogue has none.
 */
function linkOf(key: string, metrics: readonly TableRow<'progress_metrics'>[]): MetricLink {
  const keys = allKeysFor(key);
  const own = metrics.filter(
    (metric) => metric.id === key || keys.includes(metric.metric_key ?? ''),
  );
  return { key, keys, ids: own.map(({ id }) => id), unit: metricUnitFor(key) ?? own[0]?.unit };
}

/**
 * Relies on entries being oldest first, because the last match supplies lastAt. Entries without a
 * value are ignored, and lastAt stays undefined when nothing matches, which makes bridgeOf drop
 * the link.
 */
function measurementsOf(
  { key, keys, ids }: MetricLink,
  entries: readonly ProgressEntry[],
  calendar: ClientDay,
) {
  const linked = entries.filter(
    ({ metricKey, metricId, value }) =>
      value !== null && (keys.includes(metricKey ?? '') || ids.includes(metricId ?? '')),
  );
  return { key, points: valuesOverTime(key, linked, calendar), lastAt: linked.at(-1)?.at };
}

/**
 * Several flags can hold at once, such as off-pace together with no-recent-data. A goal that is
 * over can't be off-pace, since bridgeOf gives it an onPace of true or null, and the isOver checks
 * keep it from being on-track or stale.
 */
function flagsOf(
  bridge: Omit<GoalProgressBridge, 'flags'>,
  links: readonly MetricLink[],
  isOver: boolean,
): GoalProgressFlagType[] {
  const { consentLocked, currentValue, progressPercent, onPace, daysSinceLastEntry } = bridge;
  if (consentLocked) return [];
  const isLinked = links.length > 0;
  // What devices send may be only on the server, which has read it for the goal. Of some, such as
  // steps, the days are cached here.
  const isElsewhere =
    currentValue !== null &&
    links.every(({ key, keys }) => metricIsMeasured(key) && !keys.some(isDailyMirrorKey));
  // Without any entry the silence is infinite and so exceeds the limit. A goal with a current
  // value whose links are all measured elsewhere counts as 0 days silent.
  const silentDays = isElsewhere ? 0 : (daysSinceLastEntry ?? Infinity);
  const applies: [GoalProgressFlagType, boolean][] = [
    ['goal-exceeded', (progressPercent ?? 0) >= 100],
    ['on-track', onPace === true && !isOver],
    ['off-pace', onPace === false],
    ['no-recent-data', isLinked && !isOver && silentDays > STALE_AFTER_DAYS],
    ['manual-only', !isLinked && progressPercent !== null],
    ['no-linked-metrics', !isLinked && progressPercent === null],
  ];
  return applies.flatMap(([type, holds]) => (holds ? [type] : []));
}

function bridgeOf(
  goal: Goal,
  links: readonly MetricLink[],
  entries: readonly ProgressEntry[],
  calendar: ClientDay,
): GoalProgressBridge {
  const consentLocked = isGoalConsentLocked(goal);
  // A goal locked for lack of consent follows no link here, so its metric key, recent values and
  // last entry stay empty even if entries were loaded.
  const followed = (consentLocked ? [] : links)
    .map((link) => ({
      ...measurementsOf(link, entries, calendar),
      dayTarget: dayTargetFor(goal, link.key, link.unit),
    }))
    .filter(({ lastAt }) => lastAt !== undefined);
  // One metric stands for the goal: the first with a day target among those that have entries,
  // otherwise simply the first with entries. Points, pace and days since the last entry all come
  // from it, even when another link was measured later.
  const measured = followed.find(({ dayTarget }) => dayTarget !== null) ?? followed[0];
  const points = measured?.points ?? [];
  const deadline = dateOnly(goal.deadline);
  // The stored value is the server's reduction of the readings, which the goal's own card shows.
  const { current, target: targetValue } = goalReadings(goal);
  const proximity = proximityOf(goal);
  const { defaultBaseline, reached, baseline } = proximity;
  // With only a default baseline the current value is withheld, and the start value and percentage
  // become null with it. An unlinked goal is then flagged no-linked-metrics instead of
  // manual-only.
  const currentValue = defaultBaseline ? null : current;
  const startValue = currentValue === null ? null : baseline;
  const isOver = reached || !isGoalInProgress(goal);
  // Whoever walks enough each day reaches the target each day, wherever a trend of the days may lead.
  const addsUp = dailyAggFor(measured?.key ?? '') === 'sum';
  // Pace is judged only when the metric's day target is the very target of the goal. Two nulls
  // would also be equal, which is why onPace checks targetValue once more. An unjudged goal gets
  // true if reached, otherwise null.
  const isJudged = deadline !== null && !isOver && !addsUp && measured?.dayTarget === targetValue;
  const lastAt = measured?.lastAt;
  // How the client did before the goal says nothing about it.
  const ofGoal = points.filter(({ date }) => date >= (goalStartDay(goal) ?? ''));
  // The recent values may reach back before the goal began, unlike the points used for pace. A
  // deadline of today can still be on pace, one of yesterday can't.
  const bridge = {
    goalId: goal.id,
    title: goal.title ?? '',
    unit: goal.unit ?? null,
    deadline,
    consentLocked,
    startValue,
    currentValue,
    targetValue,
    progressPercent: currentValue === null || targetValue === null ? null : wholePercent(proximity),
    // A trend can't reach a target any more whose day has passed.
    onPace:
      isJudged && targetValue !== null
        ? isOnPace(ofGoal, targetValue, deadline, startValue) && deadline >= calendar.today
        : reached || null,
    metricKey: measured?.key ?? null,
    recentValues: points.slice(-RECENT_VALUES),
    daysSinceLastEntry: lastAt === undefined ? null : calendarDaysSince(lastAt, calendar),
  };
  return {
    ...bridge,
    flags: (isRaceGoal(goal) ? [] : flagsOf(bridge, links, isOver)).map((type) => ({
      type,
      message: MESSAGES[type],
    })),
  };
}

/**
 * Resolves each goal's links first, reads the entries for all of them in one go, and lets every
 * bridge pick out its own. Entries from before the range are not loaded, so a goal last measured
 * earlier looks as if it had never been measured, with null days since its last entry.
 */
export async function computeBridges(
  reads: JobReads,
  clientId: string,
  companyId: string,
  rangeDays?: unknown,
): Promise<GoalProgressBridgeResult> {
  const subject = await readSubject(reads, clientId, companyId);
  // Newest goals come first, and the bridges keep that order.
  const goals = await reads.run((reader) =>
    reader.rows('client_goals', {
      where: { user_id: clientId, company_id: companyId },
      orderBy: { created_at: 'desc' },
    }),
  );
  const metrics = await reads.rows('progress_metrics', { company_id: companyId });
  const linked = goals.map((goal) => ({
    goal,
    links: followedKeys(goal).map((key) => linkOf(key, metrics)),
  }));
  const links = linked.flatMap((goal) => goal.links);
  const entries = await readProgressEntries(
    reads,
    clientId,
    startOfLastDays(windowDaysOf(rangeDays), subject),
    {
      anyOf: [
        { metric_key: { in: links.flatMap(({ keys }) => keys) } },
        { metric_id: { in: links.flatMap(({ ids }) => ids) } },
      ],
    },
  );

  const bridges = linked.map(({ goal, links }) => bridgeOf(goal, links, entries, subject));
  // Counts goals, not flags. A goal may count under several headings or none, so the figures need
  // not add up to totalGoals.
  const flagged = (type: GoalProgressFlagType) =>
    bridges.filter(({ flags }) => flags.some((flag) => flag.type === type)).length;
  return {
    bridges,
    summary: {
      totalGoals: goals.length,
      linkedGoals: linked.filter((goal) => goal.links.length > 0).length,
      onTrack: flagged('on-track'),
      offPace: flagged('off-pace'),
      noRecentData: flagged('no-recent-data'),
      manualOnly: flagged('manual-only'),
    },
  };
}
