/*
 * Starts the main process with a demo company and checks that a figure reads the same wherever a
 * screen shows it. The setup freezes the date and adds a few unusual clients. For each role, the
 * answers that the screens work from are collected once into `clients`; each entry of FIGURES then
 * picks its figure out of them, place by place, and a test compares the places. The app, the
 * signed-in role, the clock and the written rows are shared by the blocks, which therefore depend
 * on their listed order.
 */
import { randomUUID } from 'node:crypto';
import { ANALYTICS_READ_SUPERSEDED } from '@shared/analytics/analytics-read';
import { alertsNaming } from '@shared/analytics/client-alerts';
import { bridgeMembers as members } from '@shared/bridge/bridge-members';
import type { RequestMember } from '@shared/bridge/member';
import { selectClientContract } from '@shared/contracts/contract-life';
import type { IpcResponse } from '@shared/core/ipc-response';
import { mean, roundTo, sum } from '@shared/core/numbers';
import { addDays, dateOnly, daysBetween, eachDay } from '@shared/days/civil-day';
import { dayInZonePlus, todayInZone } from '@shared/days/client-day';
import { localTimeToInstant } from '@shared/days/zoned-clock';
import { isGoalInProgress } from '@shared/goals/progress';
import { valuesByDay } from '@shared/metrics/day-values';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { goalSummary, surveyWindowSummary } from '@/features/cockpit/lib/domain-rows';
import { loggedDaysOf, macroWindowSummary } from '@/features/cockpit/lib/domain-summary';
import { tileReading } from '@/features/cockpit/lib/tile-reading';
import { averageNutritionTargets, splitNutritionPlans } from '@/features/nutrition/lib/day-targets';
import { toEntryListItem } from '@/features/nutrition/lib/diary-entries';
import { clientFrame } from './services/activity/client-frame';
import { nutritionPlansOf } from './services/activity/rails/adherence-bundle';
import { type RunningMain, runMain } from './testing/running-main';

let app: RunningMain;
// Only Date is faked: timers and immediates go on running, so whatever main waits for still
// happens. The rows are changed before anyone signs in.
beforeAll(async () => {
  // Time stands still, so that no client's day changes between two requests.
  vi.useFakeTimers({ toFake: ['Date'] });
  app = await runMain(undefined, { size: 'company' });
  // Gives every day a target of its own.
  const credits = { activity_allowance_mode: 'add_active', activity_allowance_percent: 100 };
  for (const { id } of app.server.database.find('nutrition_plans'))
    app.server.database.write('nutrition_plans', { id, ...credits });
  unusualClients();
});
afterAll(async () => {
  await app.release();
  vi.useRealTimers();
});

/** Some who are on leave, new, renewed, or keep something to themselves. */
function unusualClients() {
  const { database, companyId: company_id } = app.server;
  const today = todayInZone('Europe/Berlin');
  // An open contract has no end date; "9" sorts after a date such as "2026-08-31", so it counts as
  // running.
  const running = database.find(
    'client_contracts',
    ({ status, end_date }) => status === 'active' && String(end_date ?? '9') > today,
  );
  // The last five running contracts each get one peculiarity. The demo company must have at least
  // five, or some of these cases go untested.
  const [onLeave, fresh, renewed, withdrawn, typedFor] = running.slice(-5);
  const now = new Date().toISOString();
  // Skips all four features on each day from 45 days ago, so that a window of 30 days holds
  // nothing but leave for this client.
  for (const override_date of eachDay(addDays(today, -45), today))
    for (const feature of ['workout', 'nutrition', 'supplement', 'survey'])
      database.write('day_overrides', {
        ...{ id: randomUUID(), company_id, user_id: onLeave?.client_id, created_at: now },
        ...{ feature, mode: 'skip', override_date },
      });
  // A start two days ago lies inside both the 30 and the 90 days that the cockpit is asked for.
  database.write('client_contracts', { id: String(fresh?.id), start_date: addDays(today, -2) });
  // The later spreads win: the copy keeps the active status and the client of the old contract,
  // but gets its own id and dates. It starts today, and the old one ends yesterday, so the two
  // neither overlap nor leave a gap.
  database.write('client_contracts', {
    ...{ ...renewed, id: randomUUID(), renewed_from_id: renewed?.id },
    ...{ start_date: today, end_date: addDays(today, 20), auto_renew: true },
  });
  const before = { status: 'archived', end_date: addDays(today, -1), renewed_at: now };
  database.write('client_contracts', { id: String(renewed?.id), ...before });
  // Revokes the consent instead of removing the row, so this client's figures are read with a
  // consent that exists but no longer holds.
  for (const { id, user_id } of database.find('health_data_consent'))
    if (user_id === withdrawn?.client_id)
      database.write('health_data_consent', { id: String(id), revoked_at: now });
  // Both weights have the same `measured_at`, so only `created_at` tells that 63.8 corrects 638.
  // The index adds the millisecond between them, which the frozen clock would not.
  for (const [index, value_number] of [638, 63.8].entries())
    database.write('metric_entries', {
      ...{ id: randomUUID(), company_id, user_id: typedFor?.client_id, value_number },
      ...{ metric_key: 'body_weight', source_type: 'trainer', measured_at: now },
      created_at: new Date(Date.now() + index).toISOString(),
    });
}

/**
 * Outlives a describe block, so that consecutive blocks with the same role share one session.
 */
let signedIn: string | undefined;
async function signInAs(role: string) {
  if (signedIn) await app.signOut();
  await app.signIn(role);
  signedIn = role;
}

/**
 * Asks over the member's channel, as a window would, and unwraps the answer. A superseded read is
 * asked again with the same arguments, as often as it takes; other failures and a success without
 * data throw, so that a missing answer can't pass for a figure that a screen leaves out.
 */
async function dataOf<Args extends readonly unknown[], Data>(
  member: RequestMember<Args, Data, false>,
  ...args: Args
): Promise<Data> {
  const response = (await app.ask(member.channel, ...args)) as IpcResponse<Data>;
  if (response.success && response.data !== undefined) return response.data;
  // Rows arrived meanwhile, after which a window asks again, too.
  if (!response.success && response.code === ANALYTICS_READ_SUPERSEDED)
    return dataOf(member, ...args);
  throw new Error(`${member.channel} returned ${JSON.stringify(response)}`);
}

/** What the screens about all clients are given. */
async function companyScreens(role: string) {
  const { companyId } = app.server;
  const { userId } = app.server.account(role);
  // The awaits within the array run one after another, not in parallel.
  const [portfolio, surveys, tasks] = [
    await dataOf(members.computePortfolioMetrics, userId, companyId, { liveRead: true }),
    await dataOf(members.getSurveyPortfolio, companyId),
    await dataOf(members.getTaskListModel),
  ];
  return { companyId, portfolio, surveys, tasks: tasks.tasks };
}

/**
 * Taken from the function's result, so a field added there is known to FIGURES without a second
 * declaration.
 */
type CompanyScreens = Awaited<ReturnType<typeof companyScreens>>;
type ClientSummary =
  CompanyScreens['portfolio']['clientSegments']['bands'][number]['clients'][number];

/** What the screens about one client are given. */
async function clientScreens(company: CompanyScreens, summary: ClientSummary) {
  // The answers about all clients are passed in and not asked for again: they are the same for
  // each client of a block.
  const { companyId } = company;
  const clientUserId = summary.id;
  const { mirrorReader } = await import('./services/persistence/reader/mirror-reader');
  const profile = mirrorReader.get('profiles', clientUserId);
  // The client's own day, which can differ from the day in Berlin by which the unusual contracts
  // were dated.
  const today = todayInZone(profile?.timezone);
  const contracts = mirrorReader.rows('client_contracts', { where: { client_id: clientUserId } });
  const contract = selectClientContract(contracts, today);
  // Contracts without an end add nothing here. Dates written year first sort as text, so the last
  // one is the latest: for the renewed client that is the day in 20 days, not yesterday.
  const ends = contracts.flatMap(({ end_date }) => end_date ?? []);
  // Stays the same in the requests for the rail, the cockpit and the feed, so that they all speak
  // of one contract.
  const ofContract = { clientUserId, clientContractId: contract?.id ?? '' };
  const cockpit = (days: number) =>
    dataOf(members.clientActivityComparisonRail, {
      ...ofContract,
      period: { type: 'rolling', days },
    });
  // Sends the answer through the tile's own logic, so that the test compares what the tile shows
  // and not the raw detail. Without a reading the result is undefined, and the tile drops out of
  // the comparison.
  const reading = async (metricKey: string) => {
    const detail = await dataOf(members.clientActivityMetricDetail, { clientUserId, metricKey });
    const tile = tileReading(detail, metricKey);
    return tile.kind === 'reading' ? tile.value : undefined;
  };
  const ofClient = { where: { user_id: clientUserId } };
  const goals = mirrorReader.rows('client_goals', ofClient);
  // Fetches the days by which a plan may raise its targets.
  await reading('active_energy_kcal');
  // Has to come after the fetch above, since its active energy goes into the targets below. Its
  // window also sets the range of the diary and of the survey card.
  const month = await cockpit(30);
  // Today is left out because it isn't over: half a day's meals would pull the average down. The
  // calories and targets taken from the feed stop at the same day.
  const entry_date = { gte: month.window.start, lt: today };
  const diary = mirrorReader.rows('nutrition_entries', {
    where: { user_id: clientUserId, entry_date },
  });
  // Whether a task is overdue is decided by the company's task list. The client's own rows are
  // only matched against these ids, which gives the rail something independent to agree with.
  const overdue = new Set(company.tasks.filter((task) => task.isOverdue).map(({ id }) => id));
  // Some values are answers of main, others are worked out here by the functions of the cockpit
  // from rows of the mirror. The awaits run in the order of the fields.
  return {
    summary,
    today,
    /** Of the contract with its renewals. */
    lastDay: dateOnly(ends.sort().at(-1)),
    analytics: await dataOf(members.computeClientAnalytics, clientUserId, {
      liveRead: true,
      companyId,
    }),
    header: await dataOf(members.getClientHighlights, clientUserId, companyId),
    insights: await dataOf(members.getClientPillars, clientUserId, companyId, true),
    rail: await dataOf(members.clientActivityStatusRail, ofContract),
    month,
    threeMonths: await cockpit(90),
    feed: await dataOf(members.clientActivityPeriodGroups, {
      ...ofContract,
      period: { type: 'rolling', days: 30 },
      granularity: 'day',
    }),
    targets: averageNutritionTargets(
      splitNutritionPlans(nutritionPlansOf(clientFrame(mirrorReader, clientUserId))),
      mirrorReader.rows('day_overrides', {
        where: { user_id: clientUserId, feature: 'nutrition' },
      }),
      loggedDaysOf(diary.map(toEntryListItem)),
      valuesByDay(month.nutrition.activeEnergy),
    ).targets,
    alerts: company.portfolio.alerts.flatMap(({ type, clients }) =>
      clients.includes(clientUserId) ? type : [],
    ),
    goals,
    goalCard: goalSummary(goals, undefined, today),
    goalBridge: await dataOf(members.computeGoalProgressBridge, clientUserId, companyId),
    meals: macroWindowSummary(diary.map(toEntryListItem)),
    surveyCard: surveyWindowSummary(
      {
        companyId,
        timezone: profile?.timezone ?? '',
        today,
        surveys: mirrorReader.rows('surveys', {
          where: { client_contract_id: { in: contracts.map(({ id }) => id) } },
        }),
        completions: mirrorReader.rows('survey_completions', ofClient),
        overrides: mirrorReader.rows('day_overrides', ofClient),
      },
      month.window,
    ),
    surveys: await dataOf(members.computeSurveyMetrics, clientUserId, companyId, 30),
    checkIns: await dataOf(members.computeSurveyMetrics, clientUserId, companyId),
    surveyReport: company.surveys.clients.find(({ clientId }) => clientId === clientUserId),
    health: await dataOf(members.getClientHealthPanel, { clientId: clientUserId }),
    weight: await reading('body_weight'),
    steps: await reading('steps'),
    overdueTasks: mirrorReader
      .rows('tasks', { where: { client_id: clientUserId } })
      .flatMap(({ id }) => (overdue.has(id) ? id : [])),
  };
}

type ClientScreens = Awaited<ReturnType<typeof clientScreens>>;

/**
 * Engagement gives ratios, the cockpit whole percents: 0.834 becomes 83. Null stays null, since
 * "no rate" is not the same as 0.
 */
const percent = (ratio: number | null) => (ratio === null ? null : Math.round(100 * ratio));

/**
 * Undefined where the domain has no card, which takes the cockpit out of the comparison; a rate of
 * null on an existing card stays in it.
 */
const rateOf = ({ adherence }: ClientScreens['month'], domain: string) =>
  adherence.find((card) => card.domain === domain)?.current.pct;

/**
 * Plans that carry a start date are not counted as current.
 */
const plansOf = ({ rail }: ClientScreens, kind: string) =>
  rail.currentPlans.filter((plan) => plan.kind === kind && !plan.startDate).length;

/** Each figure with its value in every place that shows it; undefined where a place leaves it out. */
const FIGURES: Readonly<Record<string, (client: ClientScreens) => Record<string, unknown>>> = {
  'engagement score': ({ header, analytics, summary, insights }) => ({
    header: header.engagement.score,
    analytics: analytics.engagement.score,
    portfolio: summary.engagementScore,
    insights: insights.riverezu.score ?? 0,
  }),
  'sessions in 30 days': ({ header, analytics, summary, month, feed }) => ({
    status: header.workout.summary.totalSessions30d,
    analytics: analytics.workout.summary.totalSessions30d,
    portfolio: summary.quickStats.workouts30d,
    cockpit: month.training.sessions.current,
    feed: sum(feed.groups.map((group) => group.sessionsCompleted)),
  }),
  'sessions in three months': ({ analytics, threeMonths }) => ({
    analytics: analytics.workout.summary.totalSessions,
    cockpit: threeMonths.training.sessions.current,
  }),
  'volume in three months': ({ analytics, threeMonths }) => ({
    analytics: Math.round(analytics.workout.volume.totalVolume),
    cockpit: Math.round(threeMonths.training.volumeKg.current ?? 0),
  }),
  'days since the last workout': ({ header, analytics, summary, threeMonths, today }) => {
    // The first of the recent sessions is taken as the last workout, so this relies on the list
    // being sorted with the newest first.
    const [last] = threeMonths.training.readout?.recentSessions ?? [];
    // A missing value becomes null on purpose. Undefined would be dropped before the comparison,
    // and a screen that knows no workout would no longer contradict one that says 3 days.
    return {
      status: header.workout.summary.daysSinceLastWorkout ?? null,
      analytics: analytics.workout.summary.daysSinceLastWorkout ?? null,
      portfolio: summary.daysSinceActive,
      cockpit: last ? daysBetween(last.day, today) : null,
    };
  },
  'training adherence of 30 days': ({ analytics, month }) => ({
    engagement: percent(analytics.engagement.components.workoutCompletion),
    cockpit: rateOf(month, 'training'),
  }),
  'doses taken in 30 days': ({ analytics, month }) => ({
    engagement: percent(analytics.engagement.components.planAdherence),
    cockpit: rateOf(month, 'supplement'),
  }),
  'doses taken in three months': ({ analytics, threeMonths }) => ({
    analytics: analytics.supplements.adherence.rate ?? null,
    cockpit: rateOf(threeMonths, 'supplement'),
  }),
  'current workout plans': (client) => ({
    analytics: client.analytics.activePlanCount,
    portfolio: client.summary.activePlans.workout ? plansOf(client, 'workout') : 0,
    cockpit: plansOf(client, 'workout'),
  }),
  'active nutrition plans': (client) => ({
    analytics: client.analytics.nutrition.activePlans,
    cockpit: plansOf(client, 'nutrition'),
  }),
  'goals in progress and completed': ({ header, analytics: { goals }, goalCard }) => ({
    status: [header.goals.summary.inProgress, header.goals.summary.completed],
    analytics: [goals.summary.inProgress, goals.summary.completed],
    cockpit: [goalCard.activeCount, goalCard.completedCount],
  }),
  'goal progress': ({ analytics, summary, goalCard, goalBridge, goals }) => {
    // Both averages below are limited to these goals, so that a completed one can't raise one of
    // them and not the other.
    const running = new Set<unknown>(goals.filter(isGoalInProgress).map(({ id }) => id));
    const average = (percents: readonly number[]) => {
      const percent = mean(percents);
      // Rounded after the mean and not per goal, since rounding each goal first could shift the
      // average.
      return percent === null ? null : roundTo(percent);
    };
    // The card gives a fraction from which the percent is made, the bridge a percent that may
    // exceed 100. Goals at 50 and 130 percent average 75, since 130 is cut to 100 first; without
    // that it would be 90. Goals without a range or without a percent are left out, not counted as
    // 0.
    return {
      analytics: analytics.goals.progress.avgProgressPercent,
      portfolio: summary.metrics.goalsProgress,
      cockpit: average(
        goalCard.rows.flatMap(({ id, proximity }) =>
          running.has(id) && proximity.hasRange ? 100 * proximity.fraction : [],
        ),
      ),
      measurements: average(
        goalBridge.bridges.flatMap(({ goalId, progressPercent }) =>
          // Only here does one that is past its target go on counting.
          running.has(goalId) && progressPercent !== null ? Math.min(100, progressPercent) : [],
        ),
      ),
    };
  },
  'days left of the contract': ({ analytics, summary, lastDay, today }) => ({
    analytics: analytics.contract.daysRemaining ?? null,
    portfolio: summary.contractDaysRemaining ?? null,
    contract: lastDay && daysBetween(today, lastDay),
  }),
  'calories a day': ({ month, meals, feed, today }) => {
    // Days without calories are skipped, not taken as 0: 2000, nothing and 2200 give 2100, not
    // 1400.
    const days = feed.groups.flatMap(({ avgKcal, end }) => (end < today ? (avgKcal ?? []) : []));
    // The card's average isn't rounded here, so it has to be a whole number already to match the
    // other two. Places without an average count as 0.
    return {
      rail: Math.round(month.nutrition.current.avgActual ?? 0),
      card: meals.avgCalories ?? 0,
      feed: Math.round(mean(days) ?? 0),
    };
  },
  'calorie target': ({ month, targets, feed, today }) => {
    // Takes the target of each finished day, and the mean of them has to match the average that
    // the rail and the card reach in their own ways.
    const days = feed.groups.flatMap(({ avgTargetKcal, end }) =>
      end < today ? (avgTargetKcal ?? []) : [],
    );
    return {
      rail: Math.round(month.nutrition.current.avgTarget ?? 0),
      card: targets?.calories ?? 0,
      feed: Math.round(mean(days) ?? 0),
    };
  },
  'answered check-ins': ({ surveys, surveyReport, surveyCard }) => ({
    analytics: sum(surveys.completionRates.map(({ actual }) => actual)),
    report: surveyReport?.actual ?? 0,
    cockpit: surveyCard.totalCompleted,
  }),
  'findings in check-ins': ({ checkIns, surveyReport }) => ({
    analytics: checkIns.insights,
    report: surveyReport?.insights ?? [],
  }),
  'last answer to a check-in': ({ surveys, surveyReport, surveyCard }) => {
    // Finds the latest date by sorting as text, which needs all of them in the same format. Null
    // and undefined are skipped; with no date left the result is null, which still takes part in
    // the comparison.
    const latest = (dates: readonly (string | null | undefined)[]) =>
      dates
        .flatMap((date) => date ?? [])
        .toSorted()
        .at(-1) ?? null;
    // The report already brings a single date, while the other two bring one for each survey, from
    // which the latest is picked.
    return {
      analytics: latest(surveys.completionRates.map((rate) => rate.lastCompletedDate)),
      report: surveyReport?.lastCompletedDate ?? null,
      cockpit: latest(surveyCard.rows.map((row) => row.lastCompletedAt)),
    };
  },
  'records in 30 days': ({ analytics, summary }) => ({
    analytics: analytics.workout.intensity.recentPRs.length,
    portfolio: summary.quickStats.prs30d,
  }),
  'records beaten in 30 days': ({ month, feed }) => ({
    cockpit: month.training.prCount.current,
    feed: sum(feed.groups.map((group) => group.prCount)),
  }),
  // Lists are compared as text, so both sides have to name the alerts in the same order, too.
  alerts: ({ analytics, alerts }) => ({ analytics: alertsNaming(analytics), dashboards: alerts }),
  // Only the type and the current count are compared, in the order in which each screen lists
  // them.
  streaks: ({ header, analytics }) => ({
    header: header.streaks.map(({ type, current }) => [type, current]),
    analytics: analytics.streaks.map(({ type, current }) => [type, current]),
  }),
  risks: ({ header, analytics }) => ({
    header: header.risks.map(({ type, value }) => [type, value]),
    analytics: analytics.risks.map(({ type, value }) => [type, value]),
  }),
  'risk level': ({ analytics, summary }) => ({
    analytics: [analytics.riskLevel],
    portfolio: summary.risks,
  }),
  'body weight': ({ weight, analytics, month, goals, goalBridge }) => ({
    tile: weight,
    'line of the goal': goalBridge.bridges
      .find(({ metricKey }) => metricKey === 'body_weight')
      ?.recentValues.at(-1)?.value,
    cockpit: month.metrics.find(({ metric_key }) => metric_key === 'body_weight')?.latestValue,
    analytics: analytics.progress.trends.find(({ metricKey }) => metricKey === 'body_weight')
      ?.currentValue,
    goal: goals.find(
      (goal) => isGoalInProgress(goal) && goal.linked_metric_keys?.includes('body_weight'),
    )?.current_value,
  }),
  // Either side is undefined when it has no steps. If both are, no value is left and the client
  // passes.
  steps: ({ steps, health }) => ({
    tile: steps,
    health: health.series.find(({ metricKey }) => metricKey === 'steps')?.latest.value,
  }),
  'current supplement plans': (client) => ({
    portfolio: client.summary.activePlans.supplement,
    cockpit: plansOf(client, 'supplement') > 0,
  }),
  'overdue tasks and goals': ({ rail, overdueTasks, goalCard }) => ({
    cockpit: [
      rail.openItems.overdueTasks.map(({ id }) => id).sort(),
      rail.openItems.overdueGoals.length,
    ],
    elsewhere: [overdueTasks.sort(), goalCard.overdueCount],
  }),
};

/** As a trainer does it, here and not on the server. */
async function logAnotherDay() {
  const { mainSdkService } = await import('./services/sdk/main-sdk-service');
  const { mirrorReader } = await import('./services/persistence/reader/mirror-reader');
  const user_id = app.server.account('client').userId;
  // Any finished session with some volume will do; it only supplies the contract to which the new
  // session belongs.
  const [session] = mirrorReader.rows('workout_sessions', {
    where: { user_id, status: 'completed', total_volume_kg: { gte: 1 } },
    limit: 1,
  });
  // Taken once, so that both weights below share their `measured_at` although the clock moves
  // between them.
  const now = new Date().toISOString();
  await mainSdkService.getOfflineRepo('workout_sessions').create({
    user_id,
    client_contract_id: session?.client_contract_id,
    status: 'completed',
    started_at: now,
    completed_at: now,
    total_volume_kg: 1234,
  });
  // The first value is a typing mistake.
  for (const value_number of [638, 63.8]) {
    // The clock stands still unless it is moved. The extra second sets the correction apart from
    // the mistake, and it stays for the blocks that follow.
    vi.setSystemTime(Date.now() + 1000);
    await mainSdkService.getOfflineRepo('metric_entries').create({
      ...{ user_id, company_id: app.server.companyId, metric_key: 'body_weight', value_number },
      ...{ source_type: 'trainer', measured_at: now },
    });
  }
  // Moves the goals from "in progress" to "completed", which changes the counts, the average
  // progress and the goal that the body weight refers to.
  const running = mirrorReader.rows('client_goals', { where: { user_id, status: 'active' } });
  for (const { id } of running)
    await mainSdkService.getOfflineRepo('client_goals').update(id, { status: 'completed' });
}

/** While the day has already changed in Berlin, and not yet in UTC. */
async function waitForMidnight() {
  const { sdkSyncService } = await import('./services/sync/sdk-sync-service');
  // Half past midnight in Berlin is 22:30 or 23:30 UTC of the day before, depending on summer
  // time. Code that takes the day from UTC would be one day behind.
  const tomorrow = dayInZonePlus('Europe/Berlin', 1);
  vi.setSystemTime(localTimeToInstant(tomorrow, '00:30', 'Europe/Berlin') ?? Number.NaN);
  // Where this machine's day changes meanwhile, too, the hours without a pass would be an outage.
  await vi.waitUntil(async () => (await sdkSyncService.runBackgroundSync()) === 'complete');
}

// The rows build on each other: the last three share the trainer's session, and what the fourth
// logs is still there in the fifth. The jump past midnight comes last because the clock isn't set
// back.
describe.each([
  ['owner', 'the owner', () => {}],
  ['manager', 'a manager', () => {}],
  ['trainer', 'a trainer', () => {}],
  ['trainer', 'a trainer who has logged a session and completed goals', logAnotherDay],
  ['trainer', 'a trainer after midnight', waitForMidnight],
])('as %s: %s', (role, _, prepare) => {
  // Filled once for each block, then read by every figure's test, so that the many requests aren't
  // repeated for each figure.
  let clients: ClientScreens[];
  beforeAll(async () => {
    if (role !== signedIn) await signInAs(role);
    // Runs after signing in and before the first screen is read, so that all places see the same
    // changes.
    await prepare();
    const company = await companyScreens(role);
    clients = [];
    // One client after another; the order of the bands is kept in the failure message.
    for (const summary of company.portfolio.clientSegments.bands.flatMap((band) => band.clients))
      clients.push(await clientScreens(company, summary));
  });

  it('counts the same contracts that end soon', async () => {
    const { expiringContracts } = await dataOf(members.getAdminOverview);
    const { expiringSoon } = await dataOf(members.getContractSummary);
    expect(expiringContracts).toBe(expiringSoon);
  });

  // Undefined places are removed, while null and 0 stay as values. A figure shown in only one
  // place can't fail for that client.
  it.each(Object.entries(FIGURES))('sees the same %s on every screen', (_, placesOf) => {
    const shown = clients.map((client) => {
      const places = Object.entries(placesOf(client)).filter(([, value]) => value !== undefined);
      return { name: client.summary.name, places: Object.fromEntries(places) };
    });
    // Values become text so that lists compare by content: two separate [3, 1] count as one value,
    // whereas 3 and "3" count as two.
    const valuesOf = ({ places }: (typeof shown)[number]) =>
      new Set(Object.values(places).map((value) => JSON.stringify(value)));
    // Comparing the list of deviating clients with an empty one makes a failure print their names
    // and what each place shows.
    expect(shown.filter((client) => valuesOf(client).size > 1)).toEqual([]);
    // Otherwise the demo company wouldn't show a difference.
    expect(new Set(shown.flatMap((client) => [...valuesOf(client)])).size).toBeGreaterThan(1);
  });
});
