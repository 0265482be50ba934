/** What every screen says about the days of a client: a consumer of the rules is a line here. */
import { calendarFacts } from '@main/services/activity/calendar-facts';
import { clientFrame } from '@main/services/activity/client-frame';
import { buildFeedPage } from '@main/services/activity/feed/feed-page';
import { buildComparisonRail } from '@main/services/activity/rails/comparison-rail';
import { buildPeriodGroups } from '@main/services/activity/rails/period-groups';
import { buildStatusRail } from '@main/services/activity/rails/status-rail';
import { AnalyticsService } from '@main/services/analytics/analytics-service';
import { fetchRiverezuData, readSubject } from '@main/services/analytics/client/consistency-rows';
import { ConsistencySampler } from '@main/services/analytics/client/consistency-sampler';
import { toPortfolioMember } from '@main/services/analytics/portfolio/portfolio-member';
import type { StatusRailResult } from '@shared/activity/status-rail';
import { ATTENTION_RULES, type AttentionRuleKey } from '@shared/analytics/attention';
import { clientCalendar, isJudged } from '@shared/contracts/client-calendar';
import { contractTerms, selectClientContract } from '@shared/contracts/contract-life';
import { daysOffFrom, withUnjudgedDays } from '@shared/contracts/day-overrides';
import { sum } from '@shared/core/numbers';
import { eachDay } from '@shared/days/civil-day';
import { localTimeToInstant } from '@shared/days/zoned-clock';
import { withPasts } from '@shared/habits/habit-days';
import { allKeysFor } from '@shared/metrics/keys';
import { standingPlans } from '@shared/nutrition/nutrition-day';
import type { TableName } from '@shared/sdk/schema/tables';
import type { TableRow } from '@shared/sdk/table-row';
import type { CalendarEventCategory } from '@/features/calendar/lib/calendar-event';
import { readCalendarPlans } from '@/features/calendar/lib/calendar-reads';
import { composeCalendar } from '@/features/calendar/lib/compose-calendar';
import { habitWindowRows, surveyWindowSummary } from '@/features/cockpit/lib/domain-rows';
import { toHabitCardVM } from '@/features/habits/lib/habit-records';
import { averageNutritionTargets } from '@/features/nutrition/lib/day-targets';
import { phaseBuckets, toPhaseCardVM } from '@/features/phases/lib/phase-records';
import { type PlanListEntry, planListStatus } from '@/features/plans/lib/plan-list';
import { i18n } from '@/i18n';
import { scheduledDoses } from '../demo/insights/doses';
import { diaryDays } from '../demo/insights/nutrition';
import { Subject } from '../demo/insights/subject';
import { trainingSchedule } from '../demo/insights/training-log';
import { CLIENT, type ClientLife, COMPANY, ZONE } from './client-life';

/** Whole weeks, so that their totals can be checked. */
const DAYS_BACK = 35;
/**
 * With today this makes 50 days: today is at index 35, and the last one at 49.
 */
const DAYS_AHEAD = 14;
/** The alert's window holds today, which isn't graded yet. */
const ALERT_DAYS = ATTENTION_RULES.training_miss.windowDays - 1;

/** The server's figures, taken from the same rows, also from those that only this computer keeps. */
function insightsOf(life: ClientLife, days: readonly string[]) {
  // Built without the constructor, which leaves the methods of the prototype working on the
  // properties given here. A method that needs another property would find it undefined.
  const subject: Subject = Object.assign(Object.create(Subject.prototype), {
    id: CLIENT,
    zone: ZONE,
    today: life.today,
    calendar: clientCalendar(life.rows('client_contracts'), { today: life.today, timeZone: ZONE }),
    // Includes the past that is kept beside the live rows, whereas life.rows gives the live ones
    // alone.
    rows: (table: TableName) => life.reader.rows(table, { withPast: true }),
    readings: (key: string) =>
      life
        .rows('metric_entries')
        .filter(({ metric_key }) => allKeysFor(key).includes(metric_key ?? '')),
  });
  return {
    training: trainingSchedule(subject, days),
    targets: new Map(diaryDays(subject, days).map(({ day, calories }) => [day, calories.target])),
    doses: scheduledDoses(subject, days),
  };
}

async function analyticsOf(life: ClientLife) {
  // The reader is the one that the other screens use, so a difference between them comes from
  // their rules and not from their data. The premises and revisions are constant, and publishing
  // does nothing.
  const service = new AnalyticsService({
    reader: life.reader,
    premises: { identity: () => '', scopeRevision: () => '', inputRevision: () => '' },
    catalogRevision: () => '',
    sessionCompanyId: () => COMPANY,
    publish: async () => {},
  });
  const reads = service.reads(service.scope());
  const subject = await readSubject(reads, CLIENT, COMPANY);
  return {
    figures: await service.computeClientAnalytics(CLIENT, { liveRead: true }),
    sampler: new ConsistencySampler(await fetchRiverezuData(reads, subject)),
    checkIns: await service.computeSurveyMetrics(CLIENT, COMPANY, DAYS_BACK + 1),
  };
}

async function calendarOf(life: ClientLife, from: string, to: string) {
  const plans = await readCalendarPlans(CLIENT);
  return composeCalendar({
    ...plans,
    terms: contractTerms(plans.contracts, life.today),
    ...calendarFacts(life.reader, { clientUserId: CLIENT, from, to }),
    from,
    to,
    today: life.today,
    unknownDays: life.unknownDays,
    clientId: CLIENT,
    timeZone: ZONE,
    t: i18n.t,
    locale: 'en',
    metricOf: (name) => ({ name, format: String }),
  });
}

/**
 * Gathers all screens from one life at one moment. Time stands still during the awaits, so today,
 * the frame and the contracts read at the beginning still hold at the end. Nothing is written
 * here, and each later question is answered from this result without reading the store again.
 */
export async function lookAtScreens(life: ClientLife) {
  const { reader, today } = life;
  const frame = clientFrame(reader, CLIENT);
  const contracts = life.rows('client_contracts');
  const clientContractId = selectClientContract(contracts, today)?.id ?? '';
  const [from, to] = [life.day(-DAYS_BACK), life.day(DAYS_AHEAD)];
  // The rail and the groups end today, while days runs on for two weeks. Both begin at the same
  // day, which is what lets a position in days be used as one in a series of the rail.
  const args = { clientContractId, period: { type: 'custom', from, to: today } } as const;
  const noRecords = new Map();
  const groupsBy = (granularity: 'day' | 'week') =>
    buildPeriodGroups(frame, { ...args, granularity }, noRecords).groups;
  const days = eachDay(from, to);
  const analytics = await analyticsOf(life);
  // Taken once for all habits and then asked by isOff for each day.
  const daysOff = daysOffFrom(life.rows('day_overrides'));
  return {
    today,
    days,
    contracts,
    dayGroups: new Map(groupsBy('day').map((group) => [group.start, group])),
    weekGroups: groupsBy('week'),
    feed: buildFeedPage(frame, { from, limit: 200 }, noRecords).rows,
    status: buildStatusRail(frame),
    comparison: buildComparisonRail(frame, args, noRecords),
    calendar: await calendarOf(life, from, to),
    analytics,
    insights: insightsOf(life, days),
    habits: withPasts(
      life.reader.rows('habits', { withPast: true }).map((row) => toHabitCardVM(row, null)),
    ),
    habitCalendar: {
      today,
      // The habit card knows nothing of contracts, so a day on which nobody is judged is passed to
      // it as a day off.
      isOff: (day: string) => daysOff.has(day) || !isJudged(frame, day),
      timeZone: ZONE,
    },
    checkIns: {
      companyId: COMPANY,
      timezone: ZONE,
      today,
      surveys: life.reader.rows('surveys', { withPast: true }),
      completions: [],
      overrides: withUnjudgedDays(life.rows('day_overrides'), frame, from, to),
    },
    overrides: life.rows('day_overrides'),
    // Uses the same frame as the feed and the rails, so that whileJudged leaves out exactly the
    // days they don't judge.
    isJudged: (day: string) => isJudged(frame, day),
    workoutPlans: life.rows('workout_plans'),
    nutritionPlans: reader.rows('nutrition_plans', { withPast: true }),
    supplementPlans: life.rows('supplement_plans'),
    supplementItems: life.rows('supplement_plan_items'),
    phases: life.rows('phases').map(toPhaseCardVM),
    member: toPortfolioMember(analytics.figures, contracts, today),
  };
}

/**
 * Derived from the function, so that a screen added there is at once open to every question.
 */
export type Screens = Awaited<ReturnType<typeof lookAtScreens>>;

/** What the calendar expects of the client on a day. */
const dueInCalendar = ({ calendar }: Screens, category: CalendarEventCategory, day: string) =>
  (calendar.get(day)?.events ?? [])
    .filter((event) => event.category === category)
    .flatMap(({ outcomes }) => outcomes ?? [])
    .filter((outcome) => outcome !== 'excused').length;

/**
 * A planned workout is also an event, so the source must be an actual one, or a session and its
 * plan could count twice.
 */
const doneInCalendar = ({ calendar }: Screens, day: string): number =>
  (calendar.get(day)?.events ?? []).filter(
    ({ category, source, status }) =>
      category === 'workout' && source === 'actual' && status === 'completed',
  ).length;

/** A planned day has one outcome for all its doses. */
const dosesInCalendar = ({ calendar }: Screens, day: string): number =>
  sum(
    (calendar.get(day)?.events ?? [])
      .filter(
        ({ category, outcomes }) => category === 'supplement' && !outcomes?.includes('excused'),
      )
      .map((event) => event.comparison?.planned ?? event.items?.().length ?? 0),
  );

export function kcalInCalendar({ calendar }: Screens, day: string): number | null {
  // The line is found by its text, so this must be the same translation with which the calendar
  // was composed.
  const label = i18n.t('clients.calendar.detail.calories');
  const event = calendar.get(day)?.events.find(({ category }) => category === 'nutrition');
  const kcal = event?.lines?.().find((line) => line.label === label)?.value;
  // Reads the number as shown by dropping everything but digits, so "2,000 kcal" becomes 2000.
  // This holds for whole numbers, as the digits of a fraction would run together. Without a target
  // the answer is null.
  return kcal ? Number(kcal.replace(/\D/g, '')) : null;
}

/**
 * Undefined if the rail has no card for the domain, which callers have to allow for.
 */
const cardOf = ({ comparison }: Screens, domain: keyof StatusRailResult['weekAdherence']) =>
  comparison.adherence.find((card) => card.domain === domain);

/**
 * Noon lies far from both ends of the day, so a clock change can't push it into a neighbouring
 * date. A time that can't be resolved becomes NaN.
 */
const noonOf = (day: string) => localTimeToInstant(day, '12:00', ZONE) ?? Number.NaN;

/**
 * Leaves the decision to the rule of the plan list itself, so the panel is checked by what it
 * would show as current.
 */
const currentIn = (plans: readonly Omit<PlanListEntry, 'name'>[], { today }: Screens) =>
  plans.filter((plan) => planListStatus({ ...plan, name: '' }, today) === 'current').length;

/**
 * The rail also lists plans with a start date, which don't count as in force here.
 */
const inRail = ({ status }: Screens, kind: string) =>
  status.currentPlans.filter((plan) => plan.kind === kind && !plan.startDate).length;

const datesOf = (plan: Pick<TableRow<'workout_plans'>, 'id' | 'start_date' | 'end_date'>) => ({
  id: plan.id,
  startDate: plan.start_date,
  endDate: plan.end_date,
});

/** Whether a plan is in force and has anything to take. */
const isSupplementTaken = (
  { supplementItems }: Screens,
  { kind, id, startDate }: StatusRailResult['currentPlans'][number],
) => kind === 'supplement' && !startDate && supplementItems.some(({ plan_id }) => plan_id === id);

/**
 * Undefined while the alert isn't raised. The question on diaries turns that into 0, and the
 * totals then leave the alert out.
 */
const alertOf = ({ figures }: Screens['analytics'], key: AttentionRuleKey) =>
  figures.risks.find(({ type }) => type === key);

/**
 * Null is an answer, namely that there is no such figure, and can be compared with that of another
 * screen. Undefined means that the screen has no say on that day.
 */
type Answer = boolean | number | null;

/** `undefined` where a screen says nothing about that day. */
type Answers = Readonly<Record<string, (screens: Screens, day: string) => Answer | undefined>>;

/**
 * For figures that describe the present and have no history. On any other day the screen stays
 * silent instead of repeating today's number.
 */
const onlyToday =
  (ask: (screens: Screens) => Answer | undefined) =>
  (screens: Screens, day: string): Answer | undefined =>
    day === screens.today ? ask(screens) : undefined;

/** The calendar shows what is planned also while nobody is judged by it. */
const whileJudged =
  (ask: (screens: Screens, day: string) => Answer) =>
  (screens: Screens, day: string): Answer | undefined =>
    screens.isJudged(day) ? ask(screens, day) : undefined;

/** What is due of a client, or set as a target, on each day. */
export const QUESTIONS = {
  'trainings due': {
    calendar: whileJudged((screens, day) => dueInCalendar(screens, 'workout', day) > 0),
    // A day without a group gives undefined and so no answer, while a group whose count is null
    // answers false.
    feed: ({ dayGroups }, day) => {
      const group = dayGroups.get(day);
      return group && group.sessionsPlannedIncludingToday !== null;
    },
    // A window of one day asked at its noon covers this day alone. Today isn't over, so just
    // earlier days are asked.
    analytics: ({ analytics, today }, day) =>
      day < today ? analytics.sampler.trainingAdherenceAt(noonOf(day), 1).planned > 0 : undefined,
    // Grading gets this day's entries and no others, so its count can't take in a neighbour. For a
    // day without training it grades an empty list.
    insights: ({ insights: { training } }, day) =>
      training.grade(training.planned.filter((planned) => planned === day)).scheduled > 0,
  },
  'workouts done': {
    calendar: doneInCalendar,
    // Completed sessions are counted. If there are none, recordings from outside count as one
    // workout together, so two recordings of the same run give 1 and not 2.
    feed({ feed }, day) {
      const rows = feed.filter((row) => row.day === day);
      const logged = rows.filter(
        (row) => row.type === 'workout_session' && row.payload.status === 'completed',
      );
      // A workout's recordings are listed one by one.
      return logged.length || Number(rows.some(({ type }) => type === 'external_activity'));
    },
    "the feed's heading": ({ dayGroups }, day) => dayGroups.get(day)?.sessionsCompleted,
    // The series ends today, so a later day has no value to compare.
    rail: ({ comparison, days, today }, day) =>
      day <= today ? comparison.training.series[days.indexOf(day)] : undefined,
  },
  'trainings missed': {
    calendar: ({ calendar }, day) =>
      (calendar.get(day)?.events ?? []).some(
        ({ category, outcomes }) => category === 'workout' && outcomes?.includes('miss'),
      ),
    // In the series 0 stands for a miss. A day with nothing planned must not be 0, or it would be
    // taken for one.
    rail: (screens, day) =>
      day < screens.today
        ? cardOf(screens, 'training')?.series[screens.days.indexOf(day)] === 0
        : undefined,
    // Compares with exactly 0, so a day without a percentage isn't called missed.
    analytics: ({ analytics, today }, day) =>
      day < today ? analytics.sampler.trainingAdherenceAt(noonOf(day), 1).pct === 0 : undefined,
    insights: ({ insights: { training }, today }, day) =>
      day < today
        ? training.grade(training.planned.filter((planned) => planned === day)).missed > 0
        : undefined,
  },
  'target in kcal': {
    calendar: kcalInCalendar,
    // A past day without a target answers null, as the calendar does, so that a missing target is
    // compared as well.
    feed: ({ dayGroups, today }, day) =>
      day < today ? (dayGroups.get(day)?.avgTargetKcal ?? null) : undefined,
    insights: ({ insights }, day) => insights.targets.get(day) ?? null,
    // The average over a single day is that day's own target. The same plans serve as base and as
    // replacement, and exceptions of other features are left out, since a skipped workout says
    // nothing about food.
    card: ({ nutritionPlans, overrides }, day) =>
      averageNutritionTargets(
        { base: nutritionPlans, swap: nutritionPlans },
        overrides.filter(({ feature }) => feature === 'nutrition'),
        [day],
      ).targets?.calories ?? null,
  },
  'doses due': {
    calendar: whileJudged(dosesInCalendar),
    feed: ({ dayGroups }, day) => dayGroups.get(day)?.supplementScheduledIncludingToday,
    // Asked from the next day with a window of two days, unlike training, which is asked at its
    // own noon. The 24 hours are fixed, so after a clock change the moment is 11:00 or 13:00,
    // still well within that next day.
    analytics: ({ analytics, today }, day) =>
      day < today
        ? analytics.sampler.supplementDoses(noonOf(day) + 24 * 60 * 60_000, 2).scheduled
        : undefined,
    // Every scheduled dose is an entry of its own, so two times a day count as 2, as they do on
    // the other screens.
    insights: ({ insights, today }, day) =>
      day <= today ? insights.doses.filter((dose) => dose.day === day).length : undefined,
  },
  'habits due': {
    calendar: whileJudged((screens, day) => dueInCalendar(screens, 'habit', day)),
    // No logs are passed, because what is due doesn't depend on what was done. The window is one
    // day, and the sum runs over all habits.
    card: ({ habits, habitCalendar }, day) =>
      sum(
        habitWindowRows(habits, [], { start: day, end: day }, habitCalendar).map(
          ({ scheduledDoses }) => scheduledDoses,
        ),
      ),
  },
  'check-ins due': {
    calendar: whileJudged((screens, day) => dueInCalendar(screens, 'survey', day)),
    // Silent about today, which can still be answered.
    card: ({ checkIns, today }, day) =>
      day < today
        ? surveyWindowSummary(checkIns, { start: day, end: day }).totalScheduled
        : undefined,
  },
  'meals to be logged': {
    rail: (screens, day) => {
      const series = cardOf(screens, 'nutrition')?.series;
      // Any value, even 0 for a day without an entry, means that a meal was asked for. Null, a
      // missing card or a day outside the series means that none was.
      return day < screens.today
        ? (series?.[screens.days.indexOf(day)] ?? null) !== null
        : undefined;
    },
  },
  'workout plans in force': {
    rail: onlyToday((screens) => inRail(screens, 'workout')),
    analytics: onlyToday(({ analytics }) => analytics.figures.activePlanCount),
    panel: onlyToday((screens) =>
      currentIn(
        screens.workoutPlans.map((plan) => ({
          ...datesOf(plan),
          // The trainer goes on seeing a plan that is hidden from the client.
          active: Boolean(plan.published_at),
          archived: Boolean(plan.archived_at),
        })),
        screens,
      ),
    ),
  },
  'nutrition plans in force': {
    rail: onlyToday((screens) => inRail(screens, 'nutrition')),
    analytics: onlyToday(({ analytics }) => analytics.figures.nutrition.activePlans),
    panel: onlyToday((screens) =>
      currentIn(
        standingPlans(screens.nutritionPlans, screens.contracts, screens.today).map((plan) => ({
          ...datesOf(plan),
          active: true,
        })),
        screens,
      ),
    ),
  },
  'kinds of plans in force': {
    rail: onlyToday(
      (screens) =>
        ['workout', 'nutrition'].filter((kind) => inRail(screens, kind) > 0).length +
        Number(screens.status.currentPlans.some((plan) => isSupplementTaken(screens, plan))),
    ),
    portfolio: onlyToday(
      ({ member }) => Object.values(member.summary.activePlans).filter(Boolean).length,
    ),
  },
  'phases under way': {
    rail: onlyToday((screens) => inRail(screens, 'phase')),
    panel: onlyToday(({ phases, today }) => phaseBuckets(phases, today).active.length),
  },
  // The client keeps a diary.
  'days without a diary': {
    header: onlyToday(({ analytics }) => alertOf(analytics, 'logging_gap')?.value ?? 0),
    // A fixed answer, so that the header has something to be measured against. It holds as long as
    // the life gets its diary entry every day, as letDaysPass sees to.
    truth: () => 0,
  },
  'supplement plans in force': {
    rail: onlyToday((screens) => inRail(screens, 'supplement')),
    panel: onlyToday((screens) =>
      currentIn(
        screens.supplementPlans.map((plan) => ({
          ...datesOf(plan),
          active: plan.status === 'active',
        })),
        screens,
      ),
    ),
  },
} satisfies Readonly<Record<string, Answers>>;

/**
 * Follows the keys above, so the lists of demands and of totals can't name a question that doesn't
 * exist.
 */
export type Question = keyof typeof QUESTIONS;

/**
 * Ties a figure shown over a span to the answers for single days: the value should equal their
 * sum. This finds a screen that is right day by day but adds up over the wrong days.
 */
interface Total {
  readonly name: string;
  /**
   * These must be the days that the screen itself counted. Weeks are taken whole with today in
   * them, the cards of the rail stop at yesterday, and the alert covers the last ALERT_DAYS before
   * today.
   */
  readonly days: readonly string[];
  /**
   * A missing count or card is entered as 0, so it still fails if the days have something due. The
   * alert shows its figures as text: in a detail of "1/3" the part after the slash is taken, which
   * gives 3.
   */
  readonly value: number;
}

/** Figures over several days: each is the sum of what is due on them. */
export const TOTALS: Partial<Readonly<Record<Question, (screens: Screens) => readonly Total[]>>> = {
  'trainings due': (screens) => [
    ...screens.weekGroups.map((week) => ({
      name: `the week of ${week.start}`,
      days: eachDay(week.start, week.end),
      value: week.sessionsPlannedIncludingToday ?? 0,
    })),
    {
      name: 'the rail',
      days: screens.days.filter((day) => day < screens.today),
      value: cardOf(screens, 'training')?.current.denominator ?? 0,
    },
    ...[alertOf(screens.analytics, 'training_miss')?.indicators.at(-1)].flatMap((detail) =>
      detail
        ? {
            name: 'the alert',
            days: screens.days.filter((day) => day < screens.today).slice(-ALERT_DAYS),
            value: Number(detail.split('/')[1]),
          }
        : [],
    ),
  ],
  'workouts done': (screens) => [
    ...screens.weekGroups.map((week) => ({
      name: `the week of ${week.start}`,
      days: eachDay(week.start, week.end),
      value: week.sessionsCompleted,
    })),
    {
      name: 'the rail',
      days: screens.days,
      value: screens.comparison.training.sessions.current ?? 0,
    },
    {
      name: 'the analytics',
      days: screens.days,
      value: screens.analytics.figures.workout.summary.totalSessions,
    },
  ],
  'doses due': (screens) => [
    ...screens.weekGroups.map((week) => ({
      name: `the week of ${week.start}`,
      days: eachDay(week.start, week.end),
      value: week.supplementScheduledIncludingToday,
    })),
    {
      name: 'the rail',
      days: screens.days.filter((day) => day < screens.today),
      value: cardOf(screens, 'supplement')?.current.denominator ?? 0,
    },
  ],
  'meals to be logged': (screens) => [
    {
      name: 'the rail',
      days: screens.days.filter((day) => day < screens.today),
      value: cardOf(screens, 'nutrition')?.current.denominator ?? 0,
    },
  ],
  'check-ins due': ({ analytics, days, today }) => [
    {
      name: 'the analytics',
      days: days.filter((day) => day < today),
      value: sum(analytics.checkIns.completionRates.map(({ expected }) => expected)),
    },
  ],
};
