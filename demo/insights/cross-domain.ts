/*
 * Sets a client's sleep, training, nutrition, supplements and messages side by side for one
 * window. Nights and effort gaps are cut to the window from start to end, while sessions, diary
 * and doses are taken for its countable days only. The seven weekday profiles are built first, and
 * the best and worst weekday are then chosen from them. Sleep performance and response times are
 * worked out independently of the profiles.
 */
import type { AdherenceWindow } from '@shared/analytics/adherence-window';
import { groupBy } from '@shared/core/group-by';
import { isoWeekday } from '@shared/days/civil-day';
import { localDay } from '@shared/days/client-day';
import type { DayValue } from '@shared/goals/pace';
import type {
  DayProfile,
  InsightsCrossDomainPayload,
  ResponseTimes,
  SleepPerformance,
} from '@shared/insights/cross-domain';
import { doseCounts, scheduledDoses } from './doses';
import {
  dailyMeans,
  ISO_WEEKDAYS,
  meanOf,
  medianOf,
  minus,
  NO_NOTE,
  share,
  trendOf,
} from './figures';
import { diaryDays, weekdayCell } from './nutrition';
import type { Subject } from './subject';
import { completedSessions, trainingSchedule, workingSets } from './training-log';

const SLEEP_KEY = 'sleep_asleep_min';
/** A night is short below this share of the client's median. */
const SHORT_NIGHT = 0.95;
/**
 * Needed in both groups of nights. Below it the averages are still returned, only marked as
 * insufficient.
 */
const MIN_RATED_DAYS = 3;

const valuesOf = (series: readonly DayValue[]) => series.map(({ value }) => value);

/**
 * Splits the nights at a threshold drawn from the client's own median and compares the training on
 * the days that carry them. Without any night there is no median and the result is null.
 */
function sleepPerformance(
  nights: readonly DayValue[],
  gaps: readonly DayValue[],
  trainedOn: ReadonlySet<string>,
): SleepPerformance | null {
  const median = medianOf(valuesOf(nights));
  if (median === null) return null;
  // A median of 400 minutes gives a threshold of 380: a night of 379 is short, one of exactly 380
  // is normal.
  const threshold = median * SHORT_NIGHT;
  const arm = (isShort: boolean) => {
    // The comparison with the threshold is evaluated first and its result is then compared with
    // isShort, so the same filter serves both groups and each night lands in exactly one.
    const days = nights.filter(({ value }) => value < threshold === isShort).map(({ day }) => day);
    const rated = valuesOf(gaps.filter(({ day }) => days.includes(day)));
    const trained = days.filter((day) => trainedOn.has(day)).length;
    return { nights: days.length, trained, rated: rated.length, gap: meanOf(rated) };
  };
  const [short, normal] = [arm(true), arm(false)];
  return {
    metric_key: SLEEP_KEY,
    median_sleep_min: median,
    short_threshold_min: threshold,
    short_nights: short.nights,
    normal_nights: normal.nights,
    short_days_with_training: short.trained,
    normal_days_with_training: normal.trained,
    avg_rpe_gap_after_short: short.gap,
    avg_rpe_gap_after_normal: normal.gap,
    rpe_gap_delta: minus(short.gap, normal.gap),
    sufficient: Math.min(short.rated, normal.rated) >= MIN_RATED_DAYS,
    pairing_note: NO_NOTE,
  };
}

/** A reply is a message that follows one of the other side in a direct conversation. */
function responseTimes(subject: Subject, window: AdherenceWindow): ResponseTimes {
  // Membership and the group flag are both checked before any message is read, so group chats
  // never enter the figures.
  const joined = new Set(
    subject.rows('chat_conversation_participants').map((row) => row.conversation_id),
  );
  const direct = new Set<unknown>(
    subject
      .rows('chat_conversations', (row) => joined.has(String(row.id)) && !row.is_group)
      .map(({ id }) => id),
  );
  // Sorted before grouping, because the step below takes the preceding element of a chat for the
  // message that came before.
  const messages = subject
    .rows('chat_messages', (row) => direct.has(row.conversation_id))
    .map((row) => ({
      chat: row.conversation_id,
      at: Date.parse(String(row.created_at)),
      byClient: row.sender_id === subject.id,
    }))
    .sort((a, b) => a.at - b.at);
  // Only a change of sides counts, and the wait runs from the last message before it. Client
  // messages at 10:00 and 10:05 and a staff answer at 10:20 make one staff reply of 15 minutes. A
  // second staff message right after it adds none.
  const replies = [...groupBy(messages, ({ chat }) => chat).values()].flatMap((chat) =>
    chat.flatMap(({ at, byClient }, index) => {
      // The first message of a chat has no predecessor and is never a reply. Only the reply's own
      // day must lie in the window; the message it answers may be older.
      const [before, day] = [chat[index - 1], localDay(at, subject.zone) ?? ''];
      const counts = before && before.byClient !== byClient && window.days.includes(day);
      return counts ? { day, byClient, value: (at - before.at) / 60_000 } : [];
    }),
  );
  // The median and mean run over single replies, while the trend runs over daily means and
  // therefore needs replies on at least three days.
  const side = (isClient: boolean) => {
    const own = replies.filter(({ byClient }) => byClient === isClient);
    return {
      count: own.length,
      median: medianOf(valuesOf(own)),
      mean: meanOf(valuesOf(own)),
      trend: trendOf(dailyMeans(own, ({ value }) => value)),
    };
  };
  const [staff, client] = [side(false), side(true)];
  return {
    staff_samples: staff.count,
    staff_median_min: staff.median,
    staff_avg_min: staff.mean,
    staff_trend_min_per_day: staff.trend,
    client_samples: client.count,
    client_median_min: client.median,
    client_avg_min: client.mean,
    client_trend_min_per_day: client.trend,
  };
}

/** In the order in which they get to decide; more is closer to the plan. */
const DOMAINS: readonly (readonly [string, (day: DayProfile) => number | null])[] = [
  ['training', (day) => minus(100, day.training_miss_pct)],
  ['nutrition', (day) => day.nutrition_hit_pct],
  ['supplements', (day) => share(day.doses_taken, day.doses_scheduled)],
];

/** The first domain in which the weekdays differ names the best and the worst. */
function extremes(days: readonly DayProfile[]) {
  // A domain is passed over when no weekday has a rate or when the highest and lowest rates are
  // equal, which includes the case of a single rated weekday.
  for (const [basis, rate] of DOMAINS) {
    // Equal rates keep their weekday order. With 100, 80, 100 and 80 from Monday to Thursday,
    // Monday is the best day and Thursday the worst.
    const ranked = days
      .filter((day) => rate(day) !== null)
      .sort((a, b) => minus(rate(b), rate(a)) ?? 0);
    const [best, worst] = [ranked[0], ranked.at(-1)];
    if (best && worst && rate(best) !== rate(worst))
      return { basis, best_weekday: best.weekday, worst_weekday: worst.weekday };
  }
  return { basis: 'insufficient_data', best_weekday: null, worst_weekday: null };
}

export function crossDomainInsights(
  subject: Subject,
  window: AdherenceWindow,
): InsightsCrossDomainPayload {
  // Days are compared as text, which works for ISO dates, and both ends belong to the window.
  const inWindow = ({ day }: DayValue) => day >= window.start && day <= window.end;
  const nights = [...subject.daily(SLEEP_KEY)]
    .map(([day, value]) => ({ day, value }))
    .filter(inWindow);
  const gaps = dailyMeans(workingSets(subject), (set) => set.rpeGap).filter(inWindow);
  // Not cut to the window, because it is only consulted for the days of nights that already are.
  const trainedOn = new Set(completedSessions(subject).map(({ day }) => day));
  const { planned, grade } = trainingSchedule(subject, window.countableDays);
  const diary = diaryDays(subject, window.countableDays);
  const doses = scheduledDoses(subject, window.countableDays);

  // Always yields seven profiles from Monday to Sunday. A weekday without measurements keeps its
  // place, with sample counts of 0 and null averages.
  const days = ISO_WEEKDAYS.map((weekday): DayProfile => {
    const falls = ({ day }: { day: string }) => isoWeekday(day) === weekday;
    const training = grade(planned.filter((day) => falls({ day })));
    const nutrition = weekdayCell(diary, weekday);
    const { taken, scheduled } = doseCounts(doses.filter(falls));
    const [ownGaps, ownNights] = [valuesOf(gaps.filter(falls)), valuesOf(nights.filter(falls))];
    return {
      weekday,
      sessions_completed: training.completed,
      sessions_scheduled: training.scheduled,
      training_miss_pct: training.miss_rate_pct,
      rpe_gap_samples: ownGaps.length,
      avg_rpe_gap: meanOf(ownGaps),
      nutrition_hit_pct: nutrition.hit_rate_pct,
      nutrition_basis_days: nutrition.basis_days,
      doses_taken: taken,
      doses_scheduled: scheduled,
      sleep_samples: ownNights.length,
      avg_sleep_min: meanOf(ownNights),
    };
  });
  return {
    sleep_consent: subject.missing('sleep').length > 0 ? 'not_granted' : 'granted',
    sleep_performance: sleepPerformance(nights, gaps, trainedOn),
    response_times: responseTimes(subject, window),
    day_analysis: { days, ...extremes(days) },
  };
}
