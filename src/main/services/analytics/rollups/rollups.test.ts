/*
 * Tests the rollups through the service, over records seeded into a company set up for testing.
 * The add functions store clients, contracts, messages and other rows, and `rollup` then computes
 * one kind over them. Most seeds lie a number of days back, on both sides of the window, so the
 * expected figures show which of them were counted.
 */
import { randomUUID } from 'node:crypto';
import type {
  PortfolioRollupKind,
  PortfolioRollupRequest,
} from '@shared/analytics/portfolio-rollup';
import { expect, it } from 'vitest';
import { RECORDS_FETCHED_MARK } from '../../persistence/reader/mirror-reader';
import { daysAgo, eachCompany } from '../testing/each-company';
import { PortfolioRollupService } from './rollup-service';

const company = eachCompany();
const { companyId, add, addClient, addConversation } = company;

/**
 * The window is 30 days unless `more` replaces it. A `rangeDays` in `more` takes effect even
 * though `since` stays set, because the service prefers it.
 */
const rollup = (kind: PortfolioRollupKind, more: Partial<PortfolioRollupRequest> = {}) =>
  new PortfolioRollupService(company.reader(), company.premises).compute({
    companyId,
    kind,
    since: daysAgo(30),
    ...more,
  });

it("counts a client's engagement over all contracts, inside the window", async () => {
  // Anna's latest contract began only yesterday, so her session from 9 days ago is found only if
  // the earlier contract counts too. The one from 31 days ago is outside the window.
  const [anna, ben] = [addClient('Anna', undefined, { started_at: daysAgo(1) }), addClient('Ben')];
  const earlier = add('client_contracts', { client_id: anna.id });
  for (const [client_contract_id, days] of [
    [anna.contractId, 1],
    [earlier, 9],
    [earlier, 31],
  ] as const) {
    add('workout_sessions', { client_contract_id, started_at: daysAgo(days) });
  }
  // One was entered later.
  for (const status of ['completed', 'planned']) {
    // These sessions have a date but no start. Only the completed one counts, which brings Anna to
    // 1 + 1 + 1 = 3.
    const scheduled_date = daysAgo(2).slice(0, 10);
    add('workout_sessions', { client_contract_id: earlier, status, scheduled_date });
  }
  add('workout_sessions', { client_contract_id: ben.contractId, started_at: daysAgo(9) });
  // The first call creates the conversation and returns a function that writes messages into it.
  addConversation(ben.id)(ben.id, daysAgo(2));
  for (const status of ['COMPLETED', 'SKIPPED']) {
    add('survey_completions', { user_id: ben.id, status, updated_at: daysAgo(3) });
  }
  expect(await rollup('engagement-counts')).toEqual({
    kind: 'engagement-counts',
    clients: [
      { clientId: anna.id, workouts: 3, messages: 0, surveyCompletions: 0 },
      { clientId: ben.id, workouts: 1, messages: 1, surveyCompletions: 1 },
    ],
  });
});

it('spreads volume over muscles, and weighs an exercise without one as 1', async () => {
  const { id, contractId } = addClient('Anna');
  const engagement = { muscleId: 'chest', intensity: 10, engagement_percentage: 75 };
  const j_muscle_engagements = JSON.stringify([engagement]);
  // Deleted since, which doesn't undo the work.
  const exercise_id = add('exercises', { j_muscle_engagements, deleted_at: daysAgo(0) });
  const workout_session_id = add('workout_sessions', {
    client_contract_id: contractId,
    started_at: daysAgo(1),
  });
  // 399 plus 1 for the entry without a volume makes 400, and 75 percent of that is the expected
  // 300.
  for (const total_volume_kg of ['399', null]) {
    add('workout_session_exercises', { workout_session_id, exercise_id, total_volume_kg });
  }
  expect(await rollup('muscle-load')).toMatchObject({ sessionCount: 1, load: { total: 300 } });
  // Anna has a session, but naming her without a contract gives none.
  expect(await rollup('muscle-load', { clientUserId: id })).toMatchObject({ sessionCount: 0 });
});

it('leaves out a week that began before the window, and single muscles', async () => {
  const user_id = addClient('Anna').id;
  for (const week_start of ['2026-10-05', '2026-10-12']) {
    add('client_weekly_summaries', { user_id, week_start, total_volume_kg: 900, session_count: 3 });
    for (const muscle_id of [null, 'back.lats']) {
      add('client_muscle_volume', {
        user_id,
        week_start,
        muscle_group: 'back',
        muscle_id,
        volume_kg: 50,
      });
    }
  }
  // This is 07:00 UTC on 5 October, when the week of the 5th has already begun. Only the week of
  // the 12th is left, with 900 over 3 sessions.
  const since = '2026-10-05T09:00:00+02:00';
  expect(await rollup('training-volume', { since })).toMatchObject({
    summary: { totalVolume: 900, avgVolumePerSession: 300 },
    trend: [{ at: '2026-10-12', value: 900 }],
  });
  // A bare date means midnight UTC, so the week of the 5th is included. Two group rows of 50 make
  // 100; with the rows for back.lats it would be 200.
  expect(await rollup('muscle-balance', { since: '2026-10-05' })).toMatchObject({
    totalVolume: 100,
  });
  // With no weeks at all, the averages have to be 0 and not NaN.
  expect(await rollup('training-volume', { since: '2027-01-01' })).toMatchObject({
    hasSummaryData: false,
    summary: { avgVolumePerClient: 0, avgVolumePerSession: 0 },
  });
});

it('orders records by weight and then by date, and correlations by strength', async () => {
  const user_id = addClient('Anna').id;
  // The days double as reps_at_max, which tells the records apart below. The 120 is too old for
  // the window. The '100' has to be compared as a number, since as text it would rank below 80.
  for (const [max_weight_kg, days] of [
    [80, 5],
    [80, 2],
    ['100', 9],
    [120, 40],
  ] as const) {
    add('client_personal_records', {
      user_id,
      max_weight_kg,
      reps_at_max: days,
      achieved_at: daysAgo(days),
    });
  }
  // The default bound is 0.3 and applies to the absolute value, so -0.3 just passes and 0.29
  // doesn't.
  for (const coefficient of [-0.3, 0.29, 0.5])
    add('client_correlation_insights', { user_id, coefficient });
  expect(await rollup('personal-records')).toMatchObject({
    records: [{ repsAtMax: 9 }, { repsAtMax: 2 }, { repsAtMax: 5 }],
  });
  expect(await rollup('correlations')).toMatchObject({
    insights: [{ coefficient: 0.5 }, { coefficient: -0.3 }],
  });
});

it('forms cohorts of the contracts that have started', async () => {
  const started_at = '2025-03-15T12:00:00Z';
  // Three of these have started, and the one without a start joins no cohort. The ended and the
  // paused contract both count as churned, which leaves 1 of 3, or 33 percent.
  for (const contract of [
    { started_at },
    { started_at, ended_at: daysAgo(1) },
    { started_at, status: 'paused' },
    {},
  ]) {
    addClient('', undefined, contract);
  }
  expect(await rollup('cohort')).toMatchObject({
    cohorts: [{ cohort: '2025-03', started: 3, activeNow: 1, churned: 2, retentionPct: 33 }],
  });
});

it("splits one client's chat by sender, without what is written to a group", async () => {
  const [anna, ben, trainer] = [addClient('Anna').id, addClient('Ben').id, randomUUID()];
  add('user_company_roles', { user_id: trainer, role: 'trainer' });
  const direct = addConversation(anna, trainer);
  const group = addConversation(anna, ben, trainer);
  // Within 7 days the direct chat has one message from each side, as the trainer's from 9 days ago
  // is too old. The two group messages count only when no client is named, which makes 4.
  direct(anna, daysAgo(0));
  direct(trainer, daysAgo(2));
  direct(trainer, daysAgo(9));
  group(ben, daysAgo(0));
  group(trainer, daysAgo(0));
  // The trend begins with the earliest counted message, two days ago, and not with the window. The
  // day between is filled with zeros.
  expect(await rollup('communication', { clientUserId: anna, rangeDays: 7 })).toMatchObject({
    summary: { total: 2, fromStaff: 1, fromClients: 1 },
    trend: [{ total: 1 }, { total: 0 }, { total: 1 }],
    conversations: [{ total: 2, clientIds: [anna] }],
  });
  expect(await rollup('communication', { rangeDays: 7 })).toMatchObject({ summary: { total: 4 } });
});

it('after days without a connection, counts the last days back from them, but keeps a named day', async () => {
  // The data is now known up to ten days ago, so 7 days back reach to day 17: the message at 16.9
  // counts, the one at 17.1 doesn't.
  company.mirror.store.setSyncCursor(RECORDS_FETCHED_MARK, daysAgo(10));
  const { id } = addClient('Anna');
  const write = addConversation(id);
  for (const days of [16.9, 17.1]) write(id, daysAgo(days));
  // Both bounds are given on purpose. If `since` won, neither message would count.
  const lastWeek = { since: daysAgo(7), rangeDays: 7 };
  expect(await rollup('communication', lastWeek)).toMatchObject({ summary: { total: 1 } });
  // A named day isn't shifted by the mark: a week that began 15 days ago stays outside a bound of
  // 14.
  add('client_weekly_summaries', { user_id: id, week_start: daysAgo(15).slice(0, 10) });
  const since = daysAgo(14).slice(0, 10);
  expect(await rollup('training-volume', { since })).toMatchObject({ hasSummaryData: false });
});

it('gives no result across a change of account', async () => {
  addClient('Anna');
  // Not awaited yet, so that the identity changes while the rollup is still running.
  const running = rollup('engagement-counts');
  company.session.identity = 'nobody';
  await expect(running).rejects.toMatchObject({ reason: 'identity' });
});
