/*
 * Contract and progression requests run against a whole main process and a test server whose
 * faults, journal and database the tests control. One app serves all of them, and its database
 * isn't reset in between, so contracts made by one test are still there for the next. The order
 * therefore matters: the export test counts the renewals made before it, and the last test speeds
 * up the clock.
 */
import { randomUUID } from 'node:crypto';
import { type RunningMain, runMain } from '@main/testing/running-main';
import { asRecord, type UnknownRecord } from '@shared/core/guards';
import { afterAll, afterEach, beforeAll, describe, expect, it, vi } from 'vitest';

const RENEW = 'POST /api/v2/staff/contracts/:id/renew';

let app: RunningMain;
let clientId: string;

beforeAll(async () => {
  app = await runMain(undefined, { size: 'company' });
  await app.signIn('owner');
  clientId = app.server.account('client').userId;
  // The mirror must get its rows from the calls themselves.
  (await import('../../realtime/realtime-sync-hints')).releaseRealtimeSyncHints();
});
afterAll(() => app.release());
// A fault set with always would otherwise keep answering 503 in the tests that follow.
afterEach(() => {
  app.server.faults.clear();
  app.server.journal.clear();
  app.server.syncRows.leaveOut = new Set();
});

/**
 * Checks for success before unwrapping, so a refused request fails here with its whole answer
 * shown and not later on a missing field.
 */
async function dataOf(channel: string, ...args: unknown[]): Promise<UnknownRecord> {
  const answer = await app.ask(channel, ...args);
  expect(answer).toMatchObject({ success: true });
  return asRecord(asRecord(answer).data);
}

/**
 * The period lies in the past, so the contract counts as ended. Columns are spread last and
 * override the defaults.
 */
const newContract = (columns: object = {}) =>
  dataOf('contracts:create', {
    client_id: clientId,
    trainer_ids: [app.server.account('trainer').userId],
    start_date: '2020-01-01',
    end_date: '2020-12-31',
    ...columns,
  });

describe('contracts', () => {
  // An empty set leaves nothing out, so the answer brings the changed rows along. With 'all' it
  // brings none, and the mirror has to get them in another way before the call returns.
  it.each([
    ['with an echo', new Set<string>()],
    ['without one', 'all' as const],
  ])('a renewal is in the mirror when the call returns, %s', async (_, leaveOut) => {
    const old = await newContract();
    // Set only after the contract exists, so the creation still has its echo and just the renewal
    // goes without.
    app.server.syncRows.leaveOut = leaveOut;
    const renewed = await dataOf('contracts:renew', old.id, { start_date: '2021-01-11' });
    // The echoed rows are meant for the mirror and must not reach the caller.
    expect(renewed).not.toHaveProperty('sync_rows');
    expect(await dataOf('clientContracts:get', renewed.id)).toMatchObject({
      renewed_from_id: old.id,
    });
    expect(await dataOf('clientContracts:get', old.id)).toMatchObject({ status: 'archived' });
    // The old contract ends on 2020-12-31 and the new one starts on 2021-01-11. The free days
    // between them are January 1 to 10, hence a gap of 10 and not 11.
    expect((await dataOf('contracts:engagement-chain', clientId)).chain).toContainEqual(
      expect.objectContaining({ start_date: '2021-01-11', gap_days: 10 }),
    );
  });

  it('exports as many ended contracts as the renewal figures count', async () => {
    const { csv, filename } = await dataOf('contracts:csv-export', 'contract-renewals', {
      from: '2020-01-01',
      to: '',
    });
    // Here the end date is missing, while the export got an empty one; both must cover the same
    // contracts. The average checked below comes from gaps of 10 + 10 + 0 + 21 + 0 + 45 = 86 days
    // over six renewals.
    const figures = await dataOf('contracts:renewals', { from: '2020-01-01' });
    expect(filename).toBe('contract-renewals.csv');
    // One line more than the count, for the header. trim removes a closing line break, which split
    // would turn into an extra empty entry.
    expect(String(csv).trim().split('\n')).toHaveLength(Number(figures.ended_count) + 1);
    // The two renewals above, and the demo's own four with pauses of 0, 21, 0 and 45 days. A fifth was
    // made ahead of time: the contract before it still runs.
    expect(figures).toMatchObject({ renewed_count: 6, avg_renewal_gap_days: 86 / 6 });
  });

  it('never takes the sign-in page of a guest network for an export', async () => {
    const route = 'GET /api/v1/analytics/staff/contracts/renewals.csv';
    // The status is 200, so only a look at the content can tell this page from a CSV file.
    app.server.faults.next(route, { answer: { status: 200, body: '<html>' } });
    const response = await app.ask('contracts:csv-export', 'contract-renewals');
    expect(response).toMatchObject({ success: false });
  });

  it('applies a template with its goals, and tells the windows of changed templates', async () => {
    const goal_seeds = [{ metric_key: 'health.body_weight', title: 'Gewicht', target_value: 70 }];
    const template = await dataOf('contracts:templates:create', { name: 'Start', goal_seeds });
    const window = await app.shown('window');
    // An array in toMatchObject also fixes the length: one creation, one message.
    expect(window.page.received('templateFolders:changed')).toMatchObject([{ kind: 'contract' }]);
    const { contract_id } = await dataOf('contracts:templates:apply', template.id, {
      client_user_id: clientId,
    });
    // The template has one goal seed, so the new contract has one goal, and it is active from the
    // start.
    expect(await dataOf('contracts:goal-completion', contract_id)).toMatchObject({
      total_goals: 1,
      active_goals: 1,
    });
  });

  it('lists a template whose empty lists are stored as null', async () => {
    const template = { id: 'start', name: 'Start', goal_seeds: null, custom_field_seeds: null };
    const answer = { status: 200, body: { templates: [template] } };
    app.server.faults.next('GET /api/v2/staff/contract-templates', { answer });
    // toEqual ignores undefined properties, so the two lists may be absent or undefined, but a
    // null that got through would fail.
    expect(await dataOf('contracts:templates:list')).toEqual({
      templates: [{ id: 'start', name: 'Start' }],
    });
  });

  it('passes on who holds a focus rank', async () => {
    const settings = app.server.database.find(
      'client_metric_settings',
      (row) => row.client_id === clientId,
    );
    // Picks the metric that holds rank 1 and another without a rank. The second one then asks for
    // rank 1.
    const [holder, other] = [1, null].map((rank) =>
      settings.find((row) => row.focus_rank === rank),
    );
    const { id } = await newContract();
    expect(
      await app.ask('client-metric-settings:update', id, other?.metric_id, { focus_rank: 1 }),
    ).toMatchObject({
      status: 409,
      code: 'focus_limit_exceeded',
      details: { held_by_metric_id: holder?.metric_id },
    });
  });

  it('stores a focus rank although the response is lost', async () => {
    const [setting] = app.server.database.find('client_metric_settings', (row) => !row.focus_rank);
    const { id } = await newContract();
    // With after: 'cut' the server does its work and only the response is lost. The write has to
    // find out for itself that it succeeded.
    app.server.faults.next('PUT /api/v2/staff/contracts/:id/metrics/:metricId', { after: 'cut' });
    expect(
      await app.ask('client-metric-settings:update', id, setting?.metric_id, { focus_rank: null }),
    ).toMatchObject({ success: true });
  });

  it('lets no id lead to another route', async () => {
    await app.ask('contracts:detach-goal', '..', '../../contract-templates/1');
    // Each id must stay within its own path segment. Joined as they are, the dots and slashes
    // would be resolved as steps in the path, and the journal would have no entry under this
    // route.
    expect(app.server.journal.of('DELETE /api/v2/staff/contracts/:id/goals/:goalId')).toHaveLength(
      1,
    );
  });
});

describe('progression', () => {
  // A function and not a constant, since each review changes the rows: a suggestion accepted or
  // dismissed in one test is no longer found by the next.
  const pending = () =>
    app.server.database.find(
      'progression_history',
      (row) => row.was_automatic === true && !row.was_accepted && row.action !== 'hold',
    );

  it('brings an accepted weight into the mirror, and refuses the suggestion a second time', async () => {
    const [suggestion] = pending();
    await dataOf('progression:accept', suggestion?.id);
    const { prescription } = await dataOf('workoutExercises:get', suggestion?.workout_exercise_id);
    // The colon before and the comma after delimit the number: a weight of 50 must not be found in
    // 150 or 500.
    expect(JSON.stringify(prescription)).toContain(`:${suggestion?.new_weight},`);
    expect(await app.ask('progression:accept', suggestion?.id)).toMatchObject({
      status: 409,
      error: expect.stringMatching(/^API 409: \{/),
    });
  });

  it('knows an accepted suggestion although the response was lost', async () => {
    // A copy under a fresh id, so this test has an open suggestion of its own.
    const suggestion = app.server.database.write('progression_history', {
      ...pending()[0],
      id: randomUUID(),
    });
    app.server.faults.next('POST /api/v2/staff/progression-history/:id/accept', { after: 'cut' });
    expect(await dataOf('progression:accept', suggestion.id)).toEqual({ id: suggestion.id });
    // The call can return before the exercise has reached the mirror, hence the polling.
    await vi.waitFor(async () => {
      const { prescription } = await dataOf('workoutExercises:get', suggestion.workout_exercise_id);
      expect(JSON.stringify(prescription)).toContain(`:${suggestion.new_weight},`);
    });
  });

  it('pulls the history again when a dismissal brings no echo', async () => {
    const [suggestion] = pending();
    // The answer now lacks the changed row, so the mirror can learn of the dismissal only by
    // pulling. A dismissed suggestion shows as was_automatic: false.
    app.server.syncRows.leaveOut = 'all';
    await dataOf('progression:dismiss', suggestion?.id);
    await vi.waitFor(async () =>
      expect(await dataOf('progressionHistory:get', suggestion?.id)).toMatchObject({
        was_automatic: false,
      }),
    );
  });
});

it("refuses a renewal while an edit of the contract can't be sent", async () => {
  const { id } = await newContract();
  app.server.faults.always('POST /api/v1/sync/batch', { answer: { status: 503 } });
  // The edit succeeds because it is stored locally first. It can't leave the queue while the batch
  // route answers 503.
  await dataOf('clientContracts:update', id, { title: 'Neu' });
  expect(await app.ask('contracts:renew', id, {})).toEqual({
    success: false,
    error: 'Contract changes are still syncing. Please try again.',
  });
  // The renewal must not even be sent, since the server would renew a contract without the new
  // title.
  expect(app.server.journal.of(RENEW)).toEqual([]);
});

// Last, since its clock runs ahead.
it('claims no dismissal that never arrived, when a colleague has accepted the suggestion', async () => {
  // A dismissal also leaves was_automatic at false. A check of that column alone would take the
  // colleague's acceptance for the lost dismissal.
  const accepted = { id: randomUUID(), was_automatic: false, was_accepted: true };
  const row = { user_id: clientId, company_id: app.server.companyId, ...accepted };
  const { id } = app.server.database.write('progression_history', row);
  // With before: 'cut' the request never reaches the server, in contrast to after.
  app.server.faults.next('POST /api/v2/staff/progression-history/:id/dismiss', { before: 'cut' });
  const [begun, now] = [Date.now(), Date.now.bind(Date)];
  // Time runs a hundred times as fast: 50 ms after the start, Date.now() reads 5000 ms past it, so
  // waits measured with it end soon. The real clock was bound beforehand, or the mock would call
  // itself.
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => begun + 100 * (now() - begun));
  expect(await app.ask('progression:dismiss', id)).toMatchObject({ success: false });
  clock.mockRestore();
});
