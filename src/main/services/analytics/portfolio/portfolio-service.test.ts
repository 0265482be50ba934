import { randomUUID } from 'node:crypto';
import { expect, it, vi } from 'vitest';
import { listedValues } from '../../persistence/reader/where-sql';
import { AnalyticsService } from '../analytics-service';
import { daysAgo, eachCompany } from '../testing/each-company';
import { PortfolioService } from './portfolio-service';

const company = eachCompany();
const { companyId, add, addClient } = company;
const [me, colleague] = [randomUUID(), randomUUID()];
const LIVE = { liveRead: true };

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
  const service = new PortfolioService(clients, () => ({ userId: me, companyId, roles }));
  const rows = vi.spyOn(reader, 'rows');
  /** How many clients' goals were read: several in one query. */
  const computed = () =>
    rows.mock.calls
      .filter(([table]) => table === 'client_goals')
      .flatMap(([, query]) => listedValues(query?.where?.user_id) ?? []).length;
  return { service, clients, reader, publish, computed };
}

it.each([
  [['trainer', 'owner'], undefined, ['Mine', 'Team', 'Unassigned']],
  [['owner'], 'trainer', ['Mine']],
  [['owner'], 'manager-team', ['Team']],
  [['trainer', 'manager'], undefined, ['Team']],
  [['trainer'], undefined, ['Mine']],
] as const)('%j with the scope %s sees %j', async (roles, portfolioScope, names) => {
  const deleted_at = daysAgo(1);
  add('client_contracts', { client_id: addClient('Mine', me).id });
  addClient('Team', colleague);
  addClient('Unassigned');
  addClient('Deleted', me, { deleted_at });
  addClient('Elsewhere', me, { company_id: randomUUID() });
  add('manager_trainer_assignments', { manager_id: me, trainer_id: colleague });
  add('manager_trainer_assignments', { manager_id: me, trainer_id: me, deleted_at });
  const { service } = signedInAs(...roles);
  const { clientSegments } = await service.computePortfolioMetrics(me, companyId, {
    portfolioScope,
  });
  const clients = clientSegments.bands.flatMap((band) => band.clients);
  expect(clients.map(({ name }) => name).sort()).toEqual(names);
  expect(clients[0]).toMatchObject({ lastActive: null, metrics: { lastContact: null } });
});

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
  add('client_notes', { user_id: anna.id, created_at: daysAgo(1) });
  expect((await read()).communication).toMatchObject({
    totalNotesLast30d: 1,
    clientsNotContacted7d: 2,
  });
  expect(computed()).toBe(4);
  service.clearPortfolioCache(me);
  await read();
  await read();
  expect(computed()).toBe(7);
  expect(publish).not.toHaveBeenCalled();
});

it("keeps a client's figures neither past a cleared cache nor over a failed read", async () => {
  const [anna] = [addClient('Anna'), addClient('Ben')];
  const { service, clients, reader, computed } = signedInAs('owner');
  const computedByRead = async () => {
    const before = computed();
    await service.computePortfolioMetrics(me, companyId, LIVE);
    return computed() - before;
  };
  vi.spyOn(reader, 'fields').mockImplementationOnce(() => {
    throw new Error('disk');
  });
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
  expect(percents).toEqual([0, 50, 100]);
  await halfWay(() => {});
  expect(percents.slice(3), 'unchanged, it reports only its end').toEqual([100]);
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
  train(anna, 1, lift(100, 1), { ...lift(150, 5), is_warmup: true });
  train(anna, 2, lift(100, 3));
  train(ben, 3, lift(90, 10));
  train(ben, 91, lift(200, 1));
  const { service } = signedInAs('owner');
  const read = () => service.getPortfolioExercises(me, companyId);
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
  add('exercises', { id: exercise_id, name: 'Back squat' });
  expect(await read()).toMatchObject([{ name: 'Back squat' }]);
});
