/*
 * Runs PortfolioService on a company whose rows each test adds, and checks who is counted, what
 * the figures come to and how much had to be computed for them. `signedInAs` builds a new reader,
 * AnalyticsService and PortfolioService over the same mirror store. A second call within a test
 * therefore acts as a restart: whatever the services held in memory is gone, while the summaries
 * in the store remain. Work is measured by the clients whose goals were queried, so a cached
 * client adds nothing to the count.
 */
import { randomUUID } from 'node:crypto';
import { installDesktop } from '@main/platform/current';
import { createStandInDesktop } from '@main/platform/testing/stand-in-desktop';
import type { PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { RECORDS_FETCHED_MARK } from '../../persistence/reader/mirror-reader';
import { listedValues } from '../../persistence/reader/where-sql';
import { queryStepsOf } from '../../persistence/testing/query-steps';
import { AnalyticsService } from '../analytics-service';
import { daysAgo, eachCompany } from '../testing/each-company';
import type { PortfolioMember } from './portfolio-member';
import { PortfolioService } from './portfolio-service';
import { preparePortfolio } from './prepare-portfolio';
import { summariesIn } from './stored-summaries';

const company = eachCompany();
const { companyId, add, addClient } = company;
const [me, colleague] = [randomUUID(), randomUUID()];
const LIVE = { liveRead: true };

// The tests that set the system time rely on this to restore it, even when one of them fails
// halfway.
afterEach(() => void vi.useRealTimers());
beforeEach(() => installDesktop(createStandInDesktop()));

/**
 * Each call starts with empty caches and its own query count; only the store and the session are
 * shared with earlier calls.
 */
function signedInAs(...roles: string[]) {
  const reader = company.reader();
  const publish = vi.fn(async () => {});
  const clients = new AnalyticsService({
    reader,
    premises: company.premises,
    catalogRevision: () => company.mirror.store.getAnalyticsCatalogRevision(),
    sessionCompanyId: () => companyId,
    publish,
  });
  const viewer = () => ({ userId: me, companyId, roles });
  // Stored summaries are filed under the joined roles. Someone with `admin,owner` therefore finds
  // nothing of what was computed for `owner`.
  const stored = summariesIn<PortfolioMember, PortfolioMetrics>(company.mirror.store, () =>
    roles.join(),
  );
  const service = new PortfolioService(clients, viewer, stored);
  // The spy lets the queries through and adds them up from here on, so `computed()` is a running
  // total. Tests compare it with the sum over all reads so far, or take a difference.
  const rows = vi.spyOn(reader, 'rows');
  /** How many clients' goals were read: several in one query. */
  const computed = () =>
    rows.mock.calls
      .filter(([table]) => table === 'client_goals')
      .flatMap(([, query]) => listedValues(query?.where?.user_id) ?? []).length;
  return { service, clients, reader, publish, computed };
}

// Nobody sees "Deleted" or "Elsewhere", so neither name is in any row. "Handed over" and
// "Unassigned" appear only for an owner without a scope, whose view doesn't depend on who trains
// the client.
it.each([
  [['trainer', 'owner'], undefined, ['Former', 'Handed over', 'Mine', 'Team', 'Unassigned']],
  [['owner'], 'trainer', ['Former', 'Mine']],
  [['owner'], 'manager-team', ['Team']],
  [['manager'], undefined, ['Former', 'Mine', 'Team']],
  [['trainer'], undefined, ['Former', 'Mine']],
] as const)('%j with the scope %s sees %j', async (roles, portfolioScope, names) => {
  const deleted_at = daysAgo(1);
  // A second contract without a trainer assignment must neither take the client away from `me` nor
  // list them twice.
  add('client_contracts', { client_id: addClient('Mine', me).id });
  addClient('Team', colleague);
  addClient('Unassigned');
  addClient('Former', me, { status: 'terminated' });
  const earlier = { status: 'archived', start_date: '2020-01-01' };
  // The archived contract of 2020 was with `me`, the active one of 2021 is assigned to somebody
  // else. The later one decides, so "Handed over" is missing wherever only one's own clients are
  // shown.
  const renewed = { client_id: addClient('Handed over', me, earlier).id, status: 'active' };
  const client_contract_id = add('client_contracts', { ...renewed, start_date: '2021-01-01' });
  add('client_trainer_assignments', { client_contract_id, trainer_id: randomUUID() });
  addClient('Deleted', me, { deleted_at });
  addClient('Elsewhere', me, { company_id: randomUUID() });
  add('manager_trainer_assignments', { manager_id: me, trainer_id: colleague });
  // A deleted assignment of `me` to `me`. If it still counted, the scope `manager-team` would list
  // "Mine" and "Former" beside "Team".
  add('manager_trainer_assignments', { manager_id: me, trainer_id: me, deleted_at });
  const { service } = signedInAs(...roles);
  const { clientSegments } = await service.computePortfolioMetrics(me, companyId, {
    portfolioScope,
  });
  // The clients come grouped by score band, hence the sorting below. Comparing the whole list also
  // shows that each client falls into exactly one band: a gap would lose a name, an overlap would
  // repeat it.
  const clients = clientSegments.bands.flatMap((band) => band.clients);
  expect(clients.map(({ name }) => name).sort()).toEqual(names);
  // Without workouts or notes these fields must be null, not absent; `toClientSummary` turns
  // undefined into null for them.
  expect(clients[0]).toMatchObject({ lastActive: null, metrics: { lastContact: null } });
});

// The first row has the right company but a role that isn't staff, the second a sufficient role
// but a foreign company. Each must be refused on its own ground, hence the two messages.
it.each([
  ['client', companyId, 'requires a staff role'],
  ['owner', randomUUID(), 'does not match the signed-in account'],
])('refuses a %s in %s', (role, asked, message) =>
  expect(signedInAs(role).service.computePortfolioMetrics(me, asked)).rejects.toThrow(message),
);

it('computes again only who has changed, and everybody once it was cleared', async () => {
  const [anna] = [addClient('Anna'), addClient('Ben'), addClient('Cem')];
  const { service, computed, publish } = signedInAs('owner');
  const read = () => service.computePortfolioMetrics(me, companyId, LIVE);
  await read();
  // Yesterday's note makes Anna's last contact 1 day old, below the limit of 7. Ben and Cem have
  // no contact at all, which counts as infinitely long ago, so 2 remain.
  add('client_notes', { user_id: anna.id, created_at: daysAgo(1) });
  expect((await read()).communication).toMatchObject({
    totalNotesLast30d: 1,
    clientsNotContacted7d: 2,
  });
  // Three clients in the first read and only Anna in the second: 3 + 1 = 4.
  expect(computed()).toBe(4);
  // Clearing holds for one read, since the next one removes the trainer from the cleared set. Of
  // the two reads that follow, the first computes all three clients and the second none: 4 + 3 =
  // 7.
  service.clearPortfolioCache(me);
  await read();
  await read();
  expect(computed()).toBe(7);
  expect(publish).not.toHaveBeenCalled();
});

it('keeps nothing as of before an outage when its end comes amid the computation', async () => {
  const { store } = company.mirror;
  for (const name of ['Anna', 'Ben'])
    add('client_notes', { user_id: addClient(name).id, created_at: daysAgo(9) });
  // As of this mark, five days ago, the notes of nine days ago are only four days old, so nobody
  // would count as not contacted for 7 days.
  store.setSyncCursor(RECORDS_FETCHED_MARK, daysAgo(5));
  const { service } = signedInAs('owner');
  await service.computePortfolioMetrics(me, companyId, LIVE, ({ percent }) => {
    // With two clients, 50 percent is reported when one is done and the other is not. Moving the
    // mark just then would leave one client's figures as of the old day and the other's as of the
    // new one.
    if (percent !== 50) return;
    store.setSyncCursor(RECORDS_FETCHED_MARK, daysAgo(0));
    store.outdateAnalytics();
  });
  const { communication } = await service.computePortfolioMetrics(me, companyId, LIVE);
  // Counted from today both notes are nine days old. A figure kept from before the mark moved
  // would make this 0 or 1.
  expect(communication.clientsNotContacted7d).toBe(2);
});

it('counts the days of contracts to the last day that is known, like all else', async () => {
  // Seen from the mark 70 days ago, the first contract has 50 days left and the second 10, so only
  // the second is about to end. Seen from today, both would be long over.
  const [, ending] = [20, 60].map((days) => addClient('', me, { end_date: daysAgo(days) }).id);
  company.mirror.store.setSyncCursor(RECORDS_FETCHED_MARK, daysAgo(70));
  const { alerts } = await signedInAs('owner').service.computePortfolioMetrics(me, companyId, LIVE);
  const clients = alerts.flatMap((alert) =>
    alert.type === 'contract-ending' ? alert.clients : [],
  );
  expect(clients).toEqual([ending]);
});

it('computes a client again on their new day, although nothing has changed', async () => {
  // Kathmandu is 5:45 ahead of UTC, so it is 23:59 there. Two minutes later, at 18:16 UTC, it is
  // 00:01 on the next day.
  vi.setSystemTime('2026-10-14T18:14:00Z');
  add('profiles', { id: addClient('In Kathmandu').id, timezone: 'Asia/Kathmandu' });
  addClient('In Berlin');
  const { service, computed } = signedInAs('owner');
  const read = () => service.computePortfolioMetrics(me, companyId, LIVE);
  await read();
  await read();
  expect(computed()).toBe(2);
  vi.setSystemTime('2026-10-14T18:16:00Z');
  await read();
  // Only the client in Kathmandu has entered a new day, so one is added to the two computed
  // before. The other has no time zone of their own in the rows, and their day goes on.
  expect(computed()).toBe(3);
});

describe('after a restart', () => {
  // Signs in anew for each read, so the count starts at zero and anything that isn't computed must
  // have come from the store.
  const read = async (...roles: string[]) => {
    const { service, computed } = signedInAs(...roles);
    const metrics = await service.computePortfolioMetrics(me, companyId, LIVE);
    return { metrics, computed: computed() };
  };
  it('computes only who has changed, or everybody for another role', async () => {
    const [anna] = [addClient('Anna'), addClient('Ben'), addClient('Cem')];
    const { metrics } = await read('owner');
    const again = await read('owner');
    expect(again.computed).toBe(0);
    expect(again.metrics.clientSegments).toEqual(metrics.clientSegments);
    add('client_notes', { user_id: anna.id, created_at: daysAgo(1) });
    expect(await read('owner')).toMatchObject({
      computed: 1,
      metrics: { communication: { totalNotesLast30d: 1 } },
    });
    // The summaries were stored for the role `owner`, so an admin finds none of them and all three
    // clients are computed.
    expect((await read('admin')).computed).toBe(3);
  });

  it('computes everybody on a new day, and meanwhile tells what was known', async () => {
    vi.setSystemTime('2026-10-14T18:00:00Z');
    // More than the 64 clients who are computed at once; with fewer missing, `getKnownPortfolio`
    // answers null because computing them takes no noticeable time.
    const clients = Array.from({ length: 70 }, (_, nth) => addClient(`Client ${nth}`));
    await read('owner');
    const known = () => signedInAs('owner').service.getKnownPortfolio({ trainerId: me, companyId });
    // No client's figures are outdated yet, so the number missing is 0 and there is no need for a
    // last known portfolio.
    expect(await known(), 'while it is current').toBeNull();

    vi.setSystemTime('2026-10-15T06:00:00Z');
    const [anna] = clients;
    add('client_notes', { user_id: anna?.id, created_at: daysAgo(0) });
    // All 70 clients are known, above the required share of 0.9 × 70 = 63. The figures carry the
    // time of the oldest summary, and today's note is not in them yet.
    expect(await known()).toMatchObject({
      lastUpdated: '2026-10-14T18:00:00.000Z',
      overview: { totalClients: 70 },
      communication: { totalNotesLast30d: 0 },
    });
    expect(await read('owner')).toMatchObject({
      computed: 70,
      metrics: { communication: { totalNotesLast30d: 1 } },
    });
  });

  it('tells the last totals without asking what still holds, until a client may hide something', async () => {
    const [anna] = [addClient('Anna'), addClient('Ben')];
    const subject = { trainerId: me, companyId };
    // Passing undefined for the options picks the default again, so the call with `admin` also
    // asks for totals only. `reads` counts the field queries that would find out whose figures
    // still hold.
    const known = async (options = { clients: 'none' } as const, ...roles: string[]) => {
      const { service, reader } = signedInAs(...roles, 'owner');
      const fields = vi.spyOn(reader, 'fields');
      const totals = await service.getKnownPortfolio(subject, options);
      return { clients: totals?.overview.totalClients, reads: fields.mock.calls.length };
    };
    const compute = () => preparePortfolio(signedInAs('owner').service);
    expect(await known()).toMatchObject({ clients: undefined });
    await compute();
    // Stored totals are returned before any job is run, hence no reads. A changed client, as
    // below, doesn't drop them either: they may be slightly behind.
    expect(await known()).toEqual({ clients: 2, reads: 0 });
    expect(await known(undefined, 'admin'), 'with other rights').toMatchObject({
      clients: undefined,
    });
    add('client_notes', { user_id: anna.id, created_at: daysAgo(1) });
    expect(await known()).toEqual({ clients: 2, reads: 0 });

    // Totals can't be rid of a single client, so a withdrawn consent discards them altogether.
    // With only two clients missing nothing else is offered instead, and the answer is null.
    const withdrawal = { id: me, sharingVersions: { [`${anna.id}/body`]: 1 } };
    company.mirror.store.storeRows('_legal_health_state', [withdrawal]);
    expect(await known()).toMatchObject({ clients: undefined });
    // Stores the totals again; otherwise the next expectation would hold even if deleting a
    // profile left them in place.
    await compute();
    company.mirror.store.deleteRows('profiles', [anna.id], false);
    expect(await known()).toMatchObject({ clients: undefined });
  });

  it('knows nothing any more of a client who has withdrawn a consent, or after a wipe', async () => {
    const [anna, ben] = [addClient('Anna').id, addClient('Ben').id];
    await read('owner');
    const { store } = company.mirror;
    const known = () => store.summaries?.read('owner', [anna, ben]).map(({ client }) => client);
    expect(known()).toHaveLength(2);
    store.storeRows('_legal_health_state', [{ id: me, sharingVersions: { [`${anna}/body`]: 1 } }]);
    // Unlike the totals, summaries are kept per client, so only Anna's goes and Ben's stays.
    expect(known()).toEqual([ben]);
    store.clearAll();
    expect(known()).toEqual([]);
  });
});

it("keeps a client's figures neither past a cleared cache nor over a failed read", async () => {
  const [anna] = [addClient('Anna'), addClient('Ben')];
  const { service, clients, reader, computed } = signedInAs('owner');
  const computedByRead = async () => {
    const before = computed();
    await service.computePortfolioMetrics(me, companyId, LIVE);
    return computed() - before;
  };
  // Bound before the spy is installed, so that the first mocked call can still do the real read;
  // the second one throws, and later calls go through as usual.
  const fields = reader.fields.bind(reader);
  vi.spyOn(reader, 'fields')
    // Whose figures these are must be known.
    .mockImplementationOnce(fields)
    .mockImplementationOnce(() => {
      throw new Error('disk');
    });
  // The elements are awaited in order. The failed read still yields figures for both clients but
  // they aren't kept, so the second read computes 2 again, and the third finds them cached.
  expect([await computedByRead(), await computedByRead(), await computedByRead()]).toEqual([
    2, 2, 0,
  ]);
  clients.clearClientCache(anna.id);
  expect(await computedByRead()).toBe(1);
  clients.clearCache();
  expect(await computedByRead()).toBe(2);
});

it('starts over when consent changes, and ends when the account does', async () => {
  addClient('Anna');
  addClient('Ben');
  const { service } = signedInAs('owner');
  const percents: number[] = [];
  const halfWay = (act: () => void) =>
    service.computePortfolioMetrics(me, companyId, LIVE, ({ percent }) => {
      percents.push(percent);
      if (percent === 50) act();
    });
  await halfWay(() => company.mirror.store.moveAnalyticsScope());
  // The computation starts over at 50 percent, yet the listener isn't told 0 and 50 twice: the
  // highest percentage reported outlives the retry, and only a higher one is passed on.
  expect(percents).toEqual([0, 50, 100]);
  await halfWay(() => {});
  // With every client cached no progress is made, so not even the final 100 is reported. The first
  // three entries are those of the earlier run.
  expect(percents.slice(3), 'unchanged, it has nothing to report').toEqual([]);
  // Without this everything would come from the cache, 50 percent would not be reported and the
  // identity would never change.
  service.clearPortfolioCache(me);
  await expect(
    halfWay(() => Object.assign(company.session, { identity: 'nobody' })),
  ).rejects.toMatchObject({ reason: 'identity' });
});

it('sums up exercises over clients, from the sets that can be records', async () => {
  const exercise_id = add('exercises', { name: 'Squat' });
  const train = (user_id: string, days: number, ...sets: object[]) => {
    const session = { user_id, status: 'completed', started_at: daysAgo(days) };
    const workout_session_id = add('workout_sessions', session);
    const workout_session_exercise_id = add('workout_session_exercises', {
      workout_session_id,
      exercise_id,
    });
    for (const set of sets) {
      add('workout_session_sets', { workout_session_exercise_id, status: 'completed', ...set });
    }
  };
  const lift = (actual_weight_kg: number, actual_reps: number) => ({
    actual_weight_kg,
    actual_reps,
  });
  const [anna, ben] = [addClient('Anna').id, addClient('Ben').id];
  // The warm-up is heavier than any working set. Were it counted, the best weight would be 150.
  train(anna, 1, lift(100, 1), { ...lift(150, 5), is_warmup: true });
  train(anna, 2, lift(100, 3));
  train(ben, 3, lift(90, 10));
  // Lies 91 days back and is too old to count: otherwise there would be four sessions and a best
  // weight of 200.
  train(ben, 91, lift(200, 1));
  const { service } = signedInAs('owner');
  const read = () => service.getPortfolioExercises(me, companyId);
  // The best weight is Anna's 100 kg, where 3 repetitions win over 1 at the same weight. The
  // estimated maximum comes from Ben's lighter set: 90 × (1 + 10 / 30) = 120.
  expect(await read()).toEqual([
    {
      exerciseId: exercise_id,
      name: 'Squat',
      clientCount: 2,
      totalSessions: 3,
      est1RM: 120,
      bestWeight: 100,
      bestSetReps: 3,
    },
  ]);

  train(ben, 1, lift(110, 1));
  expect(await read()).toMatchObject([{ totalSessions: 4, bestWeight: 110 }]);
  // Adding a row with an existing id replaces it. The new name must show although no client's
  // training has changed.
  add('exercises', { id: exercise_id, name: 'Back squat' });
  expect(await read()).toMatchObject([{ name: 'Back squat' }]);

  // The totals above this list count only clients whose contract has begun, too.
  const { id: prepared } = addClient('Prepared', me, { status: 'pending', started_at: null });
  train(prepared, 1, lift(300, 1));
  expect(await read()).toMatchObject([{ clientCount: 2, bestWeight: 110 }]);
});

it('finds everybody who has a questionnaire or has answered one', async () => {
  const survey = { name: 'Check-in', is_active: true, rrule_string: 'FREQ=DAILY' };
  const start_date = daysAgo(40);
  const [asked, own, answered] = ['Asked', 'Own', 'Answered'].map((name) => addClient(name));
  addClient('Neither');
  // Three ways to be included: a questionnaire on the client's contract, one the client created,
  // and below, an answer without any questionnaire.
  add('surveys', { ...survey, start_date, client_contract_id: asked?.contractId });
  add('surveys', { ...survey, start_date, created_by: own?.id });
  const metric_id = add('progress_metrics', { name: 'Mood', metric_key: 'mood' });
  const answer = { user_id: answered?.id, metric_id, source_type: 'survey', value_number: 5 };
  add('metric_entries', { ...answer, measured_at: daysAgo(20) });

  const { service } = signedInAs('owner');
  const compute = () => service.computeSurveyPortfolio({ trainerId: me, companyId }, 30);
  const { summary, clients } = await compute();
  // The total is of all clients in the portfolio, so "Neither" counts there, though only the other
  // three are listed.
  expect(summary).toMatchObject({ totalClients: 4, clientsWithWarnings: 3 });
  expect(clients.map(({ clientId }) => clientId)).toEqual([asked, own, answered].map((c) => c?.id));

  const steps = await queryStepsOf(company.mirror, compute);
  // Exactly one step may touch these entries, and it has to go through the index on user, source
  // and time; a scan of the table would grow with every entry of every client.
  expect(steps.filter((step) => step.includes('metric_entries_je'))).toEqual([
    expect.stringContaining('user_id_source_type_measured_at'),
  ]);
});

it('warns of the same clients whatever period the rates are of', async () => {
  const clients = [
    { ...addClient('Silent'), silentFor: 50 },
    { ...addClient('Left', me, { end_date: daysAgo(10).slice(0, 10) }), silentFor: 50 },
    // Who has forgotten the last one needs no warning yet.
    { ...addClient('Forgetful'), silentFor: 7 },
  ];
  for (const { id: user_id, contractId: client_contract_id, silentFor } of clients) {
    // Each client is asked on three days and answers only the one `silentFor` days ago. "Silent"
    // then misses two in a row, "Forgetful" only yesterday's, and the contract of "Left" ended
    // before yesterday.
    const survey_id = add('surveys', {
      ...{ client_contract_id, name: 'Check-in', is_active: true, created_at: daysAgo(80) },
      specific_dates: [silentFor, 20, 1].map((days) => daysAgo(days).slice(0, 10)),
    });
    const answer = { user_id, survey_id, status: 'COMPLETED', completed_at: daysAgo(silentFor) };
    add('survey_completions', { ...answer, scheduled_date: daysAgo(silentFor).slice(0, 10) });
  }
  const { service } = signedInAs('owner');
  for (const days of [14, 30, 90]) {
    const report = await service.computeSurveyPortfolio({ trainerId: me, companyId }, days);
    const warned = report.clients.filter(({ insights }) => insights.length > 0);
    // The count is the 50 days since the last answer. It must be found even for a period of 14
    // days, in which that answer doesn't lie.
    expect(warned).toMatchObject([
      {
        clientId: clients[0]?.id,
        lastCompletedDate: expect.any(String),
        insights: [{ key: 'missedCheckin', params: { count: 50 } }],
      },
    ]);
  }
});

it('names whoever has given up, but nobody on leave, nor who is active without a training plan', async () => {
  const [idle, ill, onLeave] = ['Idle', 'Ill', 'On leave'].map((name) => addClient(name).id);
  const entry_date = daysAgo(1).slice(0, 10);
  add('nutrition_entries', { user_id: addClient('Keeps a diary').id, entry_date });
  const [ticks, freezes] = ['Ticks habits', 'Freezes a streak'].map((name) => addClient(name).id);
  add('habit_completions', { user_id: ticks, status: 'completed', scheduled_date: entry_date });
  // A frozen day keeps a streak but is nothing the client did, so this client is named along with
  // the idle one.
  add('habit_completions', { user_id: freezes, status: 'frozen', scheduled_date: entry_date });
  const session = { status: 'completed', started_at: daysAgo(1) };
  add('workout_sessions', { user_id: addClient('Trains').id, ...session });
  const reading = { measured_at: daysAgo(1), value_number: 58 };
  add('metric_entries', { user_id: addClient('Checks in').id, ...reading });
  const skip = (user_id: unknown, days: number) => {
    const override = { override_date: daysAgo(days).slice(0, 10), mode: 'skip' };
    add('day_overrides', { user_id, feature: 'workout', ...override });
  };
  // Minus one is tomorrow: "Ill" is in the middle of three skipped days.
  for (const days of [-1, 0, 1]) skip(ill, days);
  // Skips the 30 days from 2 to 31 days ago. This leave is already over, but so long a break must
  // not look like giving up.
  for (const days of Array(30).keys()) skip(onLeave, days + 2);
  const { alerts } = await signedInAs('owner').service.computePortfolioMetrics(me, companyId, LIVE);
  // Arrays must match in length, so this also rules out a second alert, such as one for active
  // clients without a training plan.
  expect(alerts).toMatchObject([{ type: 'low-engagement', clients: [idle, freezes] }]);
});

it('lists the clients with a low score beside what they did, whoever trains them', async () => {
  const idle = addClient('Idle', colleague).id;
  const left = addClient('Left', me, { status: 'terminated' }).id;
  addClient('Without data');
  // A single entry gives both a score. "Left" is still left out because the contract is
  // terminated, while "Without data" counts among the two clients but has no score.
  for (const user_id of [idle, left])
    add('metric_entries', { user_id, measured_at: daysAgo(3), value_number: 1 });
  const write = company.addConversation(idle, colleague);
  write(idle, daysAgo(2));
  // Too old for the overview, so of the two messages only the one from two days ago is counted.
  write(idle, daysAgo(40));
  const overview = await signedInAs('owner').service.getEngagementOverview(companyId);
  const score = overview.scores[0];
  expect(score).toBeLessThan(25);
  expect(overview).toEqual({
    totalClients: 2,
    scores: [score],
    lowest: [
      {
        ...{ clientId: idle, score, workouts: 0, messages: 1, surveyCompletions: 0 },
        hasWorkoutPlan: false,
      },
    ],
  });
});
