/*
 * Tests the reports end to end against one demo server, mostly over HTTP as an owner, a manager
 * and a trainer, and at times on the report functions directly. All tests share that server's
 * database, so what one writes is visible to those after it. For that reason most compare figures
 * from before and after a change instead of fixed numbers, and some undo their changes at the end.
 * Responses largely pass through the shared schemas, which checks their shape along the way.
 */
import { churnResponseSchema } from '@shared/analytics/churn-predictions';
import { FUNNEL_STAGES } from '@shared/analytics/company-jobs';
import { goalResponses } from '@shared/analytics/goal-rollups';
import { staffResponses } from '@shared/analytics/staff-reports';
import { sum } from '@shared/core/numbers';
import { addDays } from '@shared/days/civil-day';
import { CHURN_FACTOR_KEYS } from '@shared/sdk/schema/churn';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type DemoServer, startDemoServer } from '../server';
import { TestClient } from '../testing/client';
import { cohortResult } from './cohorts';
import { funnelResult } from './funnel';
import { Team } from './team';

const STAFF = '/api/v1/analytics/staff';

let server: DemoServer;
let owner: TestClient;
let manager: TestClient;
let trainer: TestClient;

// The sign-ins need the running server, and every test relies on all three clients, so this runs
// once before them in this order.
beforeAll(async () => {
  server = await startDemoServer({ size: 'company' });
  owner = await TestClient.signIn(server, server.account('owner'));
  manager = await TestClient.signIn(server, server.account('manager'));
  trainer = await TestClient.signIn(server, server.account('trainer'));
});
afterAll(() => server.close());

/**
 * The rows are parsed with the shared schema, so a response of the wrong shape, such as a refusal,
 * fails here and not in a later comparison.
 */
const byTrainer = async (as: TestClient, query = '') =>
  goalResponses.trainer.parse((await as.get(`${STAFF}/goals/by-trainer?${query}`)).body).rows;
const churn = (as: TestClient) => as.get(`/api/v1/predictions/churn/company/${server.companyId}`);
/**
 * Builds the owner's scope without HTTP, for tests that call a report function themselves. Each
 * call makes a new Team, since a Team works out its assignments and clients once, in its
 * constructor.
 */
const ownersTeam = () =>
  new Team(server.database, {
    ...server.account('owner'),
    companyId: server.companyId,
    roles: ['owner'],
    sessionId: '',
  });

test('a manager gets only the own team, and a trainer nothing', async () => {
  // The owner's rows filtered by this manager must equal what the manager gets without a filter.
  // The next check makes sure that the company has more trainers than that, as otherwise the
  // equality would prove nothing.
  const team = await byTrainer(owner, `manager_id=${server.account('manager').userId}`);
  expect(await byTrainer(manager)).toEqual(team);
  expect(team.length).toBeLessThan((await byTrainer(owner)).length);
  const { managers } = staffResponses.managers.parse((await manager.get(`${STAFF}/managers`)).body);
  expect(managers).toMatchObject([{ trainerCount: team.length }]);

  // The last path is appended without a slash, which makes it /api/v1/analytics/staff-activity.
  // The trainer is refused there because the request names no user_id of their own.
  const paths = ['/goals/by-client', '/goals/by-manager.csv', '/trainers/compare', '-activity'];
  for (const path of paths) expect((await trainer.get(STAFF + path)).status).toBe(403);
  expect((await churn(manager)).status).toBe(403);
});

test('sessions stay with the trainer who gave them, and a client counts for one team', async () => {
  const { database, companyId: company_id } = server;
  const figuresFor = async (as: TestClient) =>
    staffResponses.comparison.parse((await as.get(`${STAFF}/trainers/compare`)).body).trainers;
  const before = await figuresFor(owner);
  const team = (await figuresFor(manager)).map(({ trainerId }) => trainerId);
  // A trainer outside the manager's team, so the move below takes the client from one team to
  // another.
  const elsewhere = before.find(({ trainerId }) => !team.includes(trainerId))?.trainerId;
  // The only one of the team who has renewed: the earlier contracts keep their trainer.
  const [renewed] = database.find(
    'client_contracts',
    ({ id, status, renewed_from_id }) =>
      status === 'active' &&
      Boolean(renewed_from_id) &&
      database.find(
        'client_trainer_assignments',
        (row) => row.client_contract_id === id && team.includes(String(row.trainer_id)),
      ).length > 0,
  );
  const [assignment] = database.find(
    'client_trainer_assignments',
    (row) => row.client_contract_id === renewed?.id,
  );
  // The move adds an assignment for the new trainer and deletes the old one. The deleted row still
  // counts for the past: Team.trainerAt accepts it for sessions completed before its deletion.
  const from = String(assignment?.trainer_id);
  const next = { company_id, client_contract_id: renewed?.id, trainer_id: elsewhere };
  const added = database.write('client_trainer_assignments', next);
  database.delete('client_trainer_assignments', String(assignment?.id));

  const after = await figuresFor(owner);
  const sessions = (rows: typeof after) =>
    rows.map((row) => [row.trainerId, row.sessionsDelivered]);
  // Sessions delivered must not move with the client, whereas the active clients go down by one
  // for the old trainer and up by one for the new one.
  expect(sessions(after)).toEqual(sessions(before));
  const activeOf = (rows: typeof after, id = '') =>
    rows.find(({ trainerId }) => trainerId === id)?.activeClients ?? 0;
  expect(activeOf(after, from)).toBe(activeOf(before, from) - 1);
  expect(activeOf(after, elsewhere)).toBe(activeOf(before, elsewhere) + 1);
  // The manager's figures must still match the owner's for the same trainers, now that the client
  // has left the team.
  expect(await figuresFor(manager)).toEqual(after.filter((row) => team.includes(row.trainerId)));

  // Puts the client back for the tests that follow: the added assignment goes, and clearing
  // deleted_at revives the original one.
  database.delete('client_trainer_assignments', String(added.id));
  database.write('client_trainer_assignments', { id: assignment?.id, deleted_at: null });
});

test('a client with two trainers counts for both, and once for their manager', async () => {
  const { database, companyId: company_id } = server;
  const figures = async () => {
    const { trainers } = staffResponses.comparison.parse(
      (await manager.get(`${STAFF}/trainers/compare`)).body,
    );
    const { managers } = staffResponses.managers.parse(
      (await manager.get(`${STAFF}/managers`)).body,
    );
    // The trainers' counts come first and the manager's last, so index 1 below is the second
    // trainer.
    return { trainers, clients: [...trainers, ...managers].map((row) => row.activeClients) };
  };
  const { trainers, clients } = await figures();
  // The contract has to be active, as an assignment to one that is over would not change the
  // active clients.
  const [shared] = database.find(
    'client_trainer_assignments',
    ({ trainer_id, client_contract_id }) =>
      trainer_id === trainers[0]?.trainerId &&
      database.get('client_contracts', client_contract_id)?.status === 'active',
  );
  const { client_contract_id } = shared ?? expect.unreachable();
  const more = { company_id, client_contract_id, trainer_id: trainers[1]?.trainerId };
  const { id } = database.write('client_trainer_assignments', more);
  // Only the second trainer gains a client. Counts of 3, 4 and a manager's 7 would have to become
  // 3, 5 and 7, because the manager already had this client through the first trainer.
  expect((await figures()).clients).toEqual(clients.with(1, (clients[1] ?? 0) + 1));
  database.delete('client_trainer_assignments', String(id));
});

test('a goal counts once, even when its client has two trainers', async () => {
  const { database } = server;
  // Any contract that has a goal will do, since the second trainer is added to that contract.
  const contract_id = database.find('client_goals')[0]?.contract_id;
  const before = await byTrainer(owner);
  database.write('client_trainer_assignments', {
    company_id: server.companyId,
    client_contract_id: contract_id,
    trainer_id: before.at(-1)?.trainer_id,
    assigned_at: database.clock.instant(),
  });
  // The new assignment is the youngest, and goals go to the trainer who has had the client
  // longest, so no row may change.
  expect(await byTrainer(owner)).toEqual(before);
  // The owner sees the whole company, so the totals must add up to the number of goals: none is
  // lost and none counted twice.
  expect(sum(before.map((row) => row.total_goals))).toBe(database.find('client_goals').length);
});

test('completing a goal records who did it, once', async () => {
  const { userId, name } = server.account('trainer');
  const [goal] = server.database.find(
    'client_goals',
    (row) => row.created_by === userId && row.status === 'active',
  );
  // The route returns 50 events by default. With more than that in the demo, a new event would not
  // change the length of the list, hence the high limit.
  const events = async () =>
    goalResponses.events.parse((await owner.get(`${STAFF}/goals/completion-events?limit=999`)).body)
      .events;
  const before = await events();
  expect(before.length).toBeGreaterThan(50);
  // The second update changes only the title of a goal that is already completed, so it must not
  // add a second event. That title starts with an equals sign for the CSV check at the end.
  for (const change of [{ status: 'completed' }, { title: '=SUM(1,2)' }]) {
    const payload = { id: goal?.id, ...change };
    await trainer.push({ table: 'client_goals', operation: 'update', payload });
  }
  const after = await events();
  expect(after).toHaveLength(before.length + 1);
  // Events come newest first, so the one just made is at index 0.
  expect(after[0]).toMatchObject({ actor_name: name, actor_role: 'trainer' });
  // A leading apostrophe keeps a spreadsheet from running the title as a formula, and the quotes
  // are needed because of its comma.
  expect((await owner.get(`${STAFF}/goals/completion-events.csv`)).text).toContain(`"'=SUM(1,2)"`);
});

test('a batch of screen time that is sent twice is booked once', async () => {
  const span = { feature_area: 'goals', client_id: null, duration_seconds: 90 };
  // A Tuesday and a Thursday of the same week, so with weekly buckets both fall under Monday,
  // 2020-01-06.
  const events = ['2020-01-07', '2020-01-09'].map((day) => ({
    ...span,
    started_at: `${day}T10:00:00Z`,
  }));
  for (const _ of [1, 2]) {
    const headers = { 'Idempotency-Key': 'batch' };
    await trainer.send('POST', '/api/v2/staff/activity/staff-time', { events }, headers);
  }
  const { body } = await owner.get(`${STAFF}-activity?from=2020-01-01&to=2020-02-01&bucket=week`);
  // Two spans of 90 seconds make 180. Had the repeated batch been booked as well, this would be
  // 360.
  expect(body.rows).toMatchObject([{ bucket: '2020-01-06T00:00:00.000Z', total_seconds: 180 }]);
  const { userId } = server.account('trainer');
  const own = `${STAFF}-activity?from=2020-01-01&to=2020-02-01&bucket=week&user_id=${userId}`;
  // Staff may read their own time by naming themselves, although the same route refuses them the
  // team's.
  expect((await trainer.get(own)).body).toEqual(body);
});

test('the demo shows every churn factor, and a client who is too new for a score', async () => {
  const { predictions } = churnResponseSchema.parse((await churn(owner)).body);
  const codes = predictions.flatMap((row) => row.riskFactorCodes.map(({ code }) => code));
  // Comparing sets ignores how often a factor occurs, but fails on one that is missing as well as
  // on one that is unknown.
  expect(new Set(codes)).toEqual(new Set(CHURN_FACTOR_KEYS));
  const scored = predictions.filter((row) => row.riskLevel !== 'insufficient_data');
  // No factor may apply to every scored client, as it would then tell nobody apart. The key is
  // passed as the message, so a failure names the factor.
  for (const key of CHURN_FACTOR_KEYS)
    expect(codes.filter((code) => code === key).length, key).toBeLessThan(scored.length);
  expect(predictions.map((row) => row.riskLevel)).toContain('insufficient_data');
});

test('the demo has large and small cohorts, and loses people at every stage', () => {
  const { cohorts, retention } = cohortResult(ownersTeam(), 12);
  expect(cohorts.some((cohort) => cohort.totalClients >= 5)).toBe(true);
  expect(cohorts.some((cohort) => cohort.totalClients < 5 && cohort.churnedClients > 0)).toBe(true);
  // The last point of each retention curve must agree with the cohort's own count of active
  // clients.
  for (const { cohortMonth, activeClients } of cohorts)
    expect(retention[cohortMonth]?.at(-1)?.clientsRemaining).toBe(activeClients);

  // The range is wide enough to take in everybody in the demo.
  const { stages } = funnelResult(ownersTeam(), '2000-01-01', '9999-01-01');
  const counts = FUNNEL_STAGES.map(({ field }) => stages?.[field] ?? 0);
  // The set drops equal counts, so this demands a strict fall from stage to stage: 9, 5, 5 would
  // be compared with 9, 5 and fail.
  expect(counts).toEqual([...new Set(counts)].sort((a, b) => b - a));
});

test.each([
  [6, 204],
  [8, 400],
])('a usage event that is %i days old gets status %i', async (days, status) => {
  // The age is taken from the server's clock, not from the machine's, so that both sides agree on
  // what six or eight days ago means.
  const occurred_at = new Date(server.database.clock.now() - days * 86_400_000).toISOString();
  const id = crypto.randomUUID();
  const events = [{ id, session_id: id, kind: 'screen', name: 'home', occurred_at }];
  const response = await trainer.send('POST', '/api/v1/product-analytics/events', { events });
  expect(response.status).toBe(status);
});

test('a trainer keeps the client whose next contract starts after a break', async () => {
  const { database, companyId: company_id } = server;
  const retention = async () =>
    staffResponses.comparison
      .parse((await owner.get(`${STAFF}/trainers/compare`)).body)
      .trainers.map(({ clientRetentionRate }) => clientRetentionRate);
  const before = await retention();
  const client_id = server.account('client').userId;
  const [contract] = database.find('client_contracts', (row) => row.client_id === client_id);
  const [assignment] = database.find(
    'client_trainer_assignments',
    (row) => row.client_contract_id === contract?.id,
  );
  const today = database.clock.today();
  // With the contract ended yesterday and no other to follow, the trainer loses the client. The
  // check after it proves that the figure reacts at all.
  database.write('client_contracts', { id: contract?.id, end_date: addDays(today, -1) });
  expect(await retention()).not.toEqual(before);

  // The new contract leaves a gap of ten days. Retention accepts a term that overlaps any day from
  // today on, so the client counts as kept again.
  const start_date = addDays(today, 10);
  const next = { company_id, client_id, status: 'active', start_date };
  const { id: client_contract_id } = database.write('client_contracts', next);
  const trainer_id = assignment?.trainer_id;
  database.write('client_trainer_assignments', { company_id, client_contract_id, trainer_id });
  expect(await retention()).toEqual(before);
});
