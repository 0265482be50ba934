/*
 * Runs two simulated devices of one user against a model server and checks which nutrition plan is
 * left switched on for a client. Most tests keep the devices apart, or let the server refuse,
 * delay or hold back writes; then meet() lets both exchange their work, and the server's rows are
 * compared with what should be on. Devices, server and clock are shared by the whole file and keep
 * their rows from run to run. Each run therefore uses new contract ids, and a test that changes
 * judge, onWrite or heldBackMs has to put it back at its end.
 */
import { captureLog } from '@main/testing/captured-log';
import { compareText } from '@shared/core/compare-text';
import { addDays, DAY_MS } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { selectNutritionPlanForDay, standingPlans } from '@shared/nutrition/nutrition-day';
import type { TableRow } from '@shared/sdk/table-row';
import fc from 'fast-check';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { MirrorReader } from '../../persistence/reader/mirror-reader';
import { openTestStore } from '../../persistence/testing/open-test-store';
import { startWaitingPlans } from '../../sync/start-waiting-plans';
import { SyncHttpError } from '../sync-http-error';
import { Chance } from './simulation/chance';
import { Device } from './simulation/device';
import { ModelServer } from './simulation/model-server';
import { WorldTime } from './simulation/world-time';
import { COMPANY, USER } from './testing/each-device';

const TABLE = 'nutrition_plans';
const log = captureLog();
const time = new WorldTime();
const server = new ModelServer(() => time.now());
const chance = new Chance(1);
const devices: Device[] = [];

// Both devices get the same world object, and with it one clock and one server, but each has a
// store of its own. They meet through the server alone.
beforeAll(async () => {
  const world = { time, server, chance, tables: [TABLE] };
  for (const name of ['office', 'train']) {
    const person = { userId: USER, companyId: COMPANY };
    const device = new Device(name, person, await openTestStore(), world);
    await device.start();
    devices.push(device);
  }
});

afterAll(() => {
  // The device is stopped before its store is closed, so that none of its work is left to run on a
  // closed store.
  for (const device of devices) {
    device.crash();
    device.store.close();
  }
  log.release();
});

const setOnline = (online: boolean) => {
  for (const { network } of devices) network.online = online;
};

/** One after the other sends what it has, hears of the other's, and starts plans as after every pull. */
async function meet(): Promise<void> {
  // Each device has two turns. The first one can't hear in its first turn of what the second has
  // yet to send, and starting plans can write changes that the other has to hear of as well.
  for (const device of [...devices, ...devices]) {
    device.network.online = true;
    await time.finish(device.syncEverything());
    await startWaitingPlans(device.repo(TABLE));
    await time.pass(60_000);
  }
  // No plans are started here: this round just carries round what the last turns have written.
  for (const device of devices) await time.finish(device.syncEverything());
}

/** Of the plans that are switched on, a phone follows the one that began last, or was changed last. */
const onPhone = (plans: readonly TableRow<'nutrition_plans'>[], day: string) =>
  plans
    .filter(({ is_active, start_date }) => is_active && (start_date ?? '') <= day)
    .sort(
      (a, b) => compareText(b.start_date, a.start_date) || compareText(b.updated_at, a.updated_at),
    )[0]?.id;

/**
 * A kind that is listed twice is drawn twice as often. A start in two days makes a plan that has
 * to wait, and 30 hours between steps are sure to cross a midnight.
 */
const step = fc.record({
  device: fc.nat({ max: 1 }),
  kind: fc.constantFrom(
    ...['assign', 'activate', 'activate', 'deactivate', 'put off', 'rename', 'delete', 'meet'],
  ),
  which: fc.nat({ max: 3 }),
  startsIn: fc.constantFrom(0, 0, 2),
  hours: fc.constantFrom(1, 30),
});

/**
 * The plainest conflict, as a fixed example: each device assigns a plan to the same client without
 * knowing of the other's.
 */
const assigned = (device: number) => ({ device, kind: 'assign', which: 0, startsIn: 0, hours: 1 });

it('shows the plan that the client follows, whatever was done on devices that were apart', async () => {
  await fc.assert(
    fc.asyncProperty(fc.array(step, { minLength: 2, maxLength: 8 }), async (steps) => {
      const [client_contract_id, client_id] = [chance.uuid(), chance.uuid()];
      // The contract is written straight into both mirrors, because the world was given the plan
      // table alone.
      for (const { store } of devices)
        store.storeRows('client_contracts', [{ id: client_contract_id, client_id }]);
      const today = () => todayInZone('UTC', time.now());
      const plansOn = ({ store }: Device) =>
        new MirrorReader(store).rows(TABLE, { where: { client_contract_id } });
      // `which` can point past the plans that this device knows. Such a step changes nothing,
      // unless it is an assignment or a meeting, and just lets its hours pass.
      const act = async ({ device: index, kind, which, startsIn }: (typeof steps)[number]) => {
        const device = devices[index];
        if (!device) throw new Error('No such device');
        const [repo, plan] = [device.repo(TABLE), plansOn(device)[which]];
        const start_date = addDays(today(), startsIn);
        if (kind === 'meet') {
          await meet();
          // meet() leaves both devices online, and the following steps are to be made apart again.
          setOnline(false);
        } else if (kind === 'assign')
          await repo.create({ client_contract_id, is_active: true, start_date });
        else if (plan && kind === 'put off') await repo.update(plan.id, { start_date });
        else if (plan && kind === 'rename') await repo.update(plan.id, { name: chance.uuid() });
        else if (plan && kind === 'delete') await repo.delete(plan.id);
        else if (plan) await repo.update(plan.id, { is_active: kind === 'activate' });
      };

      setOnline(false);
      for (const each of steps) {
        await act(each);
        await time.sleep((each.hours * DAY_MS) / 24);
      }
      // No midnight may come between the checks.
      await time.sleep(1.5 * DAY_MS - (time.now() % DAY_MS));
      // The clock now stands at noon UTC of the next day: from 18:00, for example, the sleep lasts
      // 36 - 18 = 18 hours. The meetings and checks from here on thus share one value of today().
      await meet();
      const written = server.applied.length;
      // A second meeting must add no write. Otherwise the devices would go on answering each
      // other's corrections.
      await meet();
      expect(server.applied.length).toBe(written);
      // Asked is only who has put a plan off to another day than a colleague.
      const asked = devices.flatMap(({ ledger }) => ledger.flatMap((each) => each.conflict_fields));
      expect(asked.filter((field) => field !== 'start_date')).toEqual([]);
      for (const device of devices) {
        const plans = plansOn(device);
        const shown = selectNutritionPlanForDay(plans, today());
        // With no plan to show both sides are undefined. If a plan that is switched off were shown
        // for today, the left side would be false and match neither an id nor undefined.
        expect(shown?.is_active && shown.id).toBe(onPhone(plans, today()));
        // A second one would take its place as soon as somebody edits it.
        expect(plans.filter(({ is_active }) => is_active).length).toBeLessThan(2);
      }
    }),
    { numRuns: 40, examples: [[[assigned(0), assigned(1)]]] },
  );
}, 60_000);

/**
 * The lag is the time between the two devices' connecting. With answers held back for 15 seconds,
 * the first three values let the second device begin within that span and the last one after it.
 */
const arrival = fc.record({
  /** The program ends before the server's answer has come. */
  isCutOff: fc.boolean(),
  lag: fc.constantFrom(0, 20, 3000, 20_000),
});

it('leaves the client one plan, however two trainers connect again who have each assigned one', async () => {
  server.heldBackMs = 15_000;
  await fc.assert(
    fc.asyncProperty(fc.tuple(arrival, arrival), async (arrivals) => {
      const plan = { client_contract_id: chance.uuid(), is_active: true };
      // Both plans are made offline, so neither device can know of the other's when it switches
      // its own on.
      setOnline(false);
      for (const device of devices) await device.repo(TABLE).create(plan);
      // Runs at a write on the server and ends the program of the device that sent it. The server
      // then has the plan, while the device has not heard so.
      server.onWrite = () => {
        const sender = devices.findIndex(({ name }) => name === server.applied.at(-1)?.from);
        if (arrivals[sender]?.isCutOff) devices[sender]?.crash();
      };
      for (const [at, device] of devices.entries()) {
        device.network.online = true;
        // Not awaited: the second device has to begin while the first is still busy, and a device
        // that is cut off may not finish its sync at all.
        void device.syncEverything();
        await time.pass(arrivals[at]?.lag ?? 0);
      }
      await time.pass(60_000);
      // Taken back before the restart, or the devices would be ended again by their next write.
      server.onWrite = () => undefined;
      for (const device of devices) if (!device.signedIn) await device.start();
      await time.finish(Promise.all(devices.map((device) => device.syncEverything())));
      await time.pass(60_000);
      await meet();
      const plans = server
        .liveRows(TABLE)
        .filter((row) => row.client_contract_id === plan.client_contract_id);
      // Which of the two plans stays on is left open, as that depends on the lags; there must be
      // neither two nor none.
      expect(plans.filter(({ is_active }) => is_active)).toHaveLength(1);
    }),
    { numRuns: 40 },
  );
  server.heldBackMs = 0;
}, 60_000);

it("keeps a colleague's plan while the deletion of an earlier one is under way", async () => {
  // The default is evaluated just when a device is missing. It fails the test there and spares the
  // code below a check for undefined.
  const [office = expect.unreachable(), colleague = expect.unreachable()] = devices;
  server.heldBackMs = 15_000;
  setOnline(true);
  for (const device of devices) await time.finish(device.syncEverything());
  const plan = { client_contract_id: chance.uuid(), is_active: true };
  const mistaken = chance.uuid();
  await office.repo(TABLE).create({ ...plan, id: mistaken });
  await office.repo(TABLE).delete(mistaken);
  await office.repo(TABLE).create(plan);
  // Ten seconds are less than the 15 for which the server holds back, so the colleague's plan
  // comes while the office's work is still under way.
  await time.pass(10_000);
  const { id: last } = await colleague.repo(TABLE).create(plan);
  await time.pass(60_000);
  await meet();
  server.heldBackMs = 0;
  const plans = server.liveRows(TABLE).filter((row) => row.is_active);
  const onServer = plans.filter((row) => row.client_contract_id === plan.client_contract_id);
  // The colleague's plan was made last and has to win, even though the office goes on sending its
  // earlier changes afterwards.
  expect(onServer.map(({ id }) => id)).toEqual([last]);
});

/**
 * The answers of the server by the fate of a plan. Unclear and delayed plans get the same answer
 * at first; what comes of them is decided in judge by the number of attempts.
 */
const REFUSALS = {
  refused: { code: 'permission_denied' },
  parked: { code: 'permission_denied', permission_reason: 'consent_missing' },
  unclear: { code: 'unknown_error' },
  delayed: { code: 'unknown_error' },
} as const;

/**
 * The fate counts for an assignment alone; the other kinds leave it unused.
 */
const edit = fc.record({
  kind: fc.constantFrom('assign', 'assign', 'activate', 'rename', 'colleague', 'connect', 'crash'),
  which: fc.nat({ max: 3 }),
  fate: fc.constantFrom('taken', 'refused', 'parked', 'unclear', 'delayed'),
  wait: fc.constantFrom(0, 20, 3000, DAY_MS / 24),
});

it('leaves the client the latest plan that the server has taken, whichever it refuses', async () => {
  const [device = expect.unreachable()] = devices;
  await fc.assert(
    fc.asyncProperty(fc.array(edit, { minLength: 1, maxLength: 8 }), async (edits) => {
      const plan = { client_contract_id: chance.uuid(), is_active: true };
      // Keyed by the id of the plan. One without an entry, such as the plan that runs at the
      // start, counts as taken.
      const fates = new Map<unknown, (typeof edits)[number]['fate']>();
      const attempts = new Map<unknown, number>();
      server.judge = ({ payload: { id } }) => {
        const fate = fates.get(id) ?? 'taken';
        attempts.set(id, (attempts.get(id) ?? 0) + 1);
        // Attempts one and two of an unclear or delayed plan get unknown_error. From the third on,
        // the delayed one is taken and the unclear one is refused for good.
        const isClear = Number(attempts.get(id)) > 2;
        if (fate === 'taken' || (fate === 'delayed' && isClear)) return null;
        return REFUSALS[fate === 'unclear' && isClear ? 'refused' : fate];
      };
      const plansOn = ({ store }: Device) =>
        new MirrorReader(store)
          .rows(TABLE)
          .filter((row) => row.client_contract_id === plan.client_contract_id);
      setOnline(true);
      const { id: running } = await device.repo(TABLE).create(plan);
      await time.pass(5000);
      // The plans in the order in which they were switched on, whether or not the server takes
      // them. The expected result is picked from its end.
      const switchedOn = [running];
      for (const { kind, which, fate, wait } of edits) {
        const repo = device.repo(TABLE);
        const chosen = plansOn(device)[which];
        if (kind === 'assign') {
          const id = chance.uuid();
          fates.set(id, fate);
          await repo.create({ ...plan, id });
          switchedOn.push(id);
        } else if (kind === 'connect') setOnline(!device.network.online);
        else if (kind === 'crash') {
          device.crash();
          await time.finish(device.start());
        } else if (kind === 'colleague') {
          const payload = { id: running, description: chance.uuid() };
          // Written on the server directly, so that the device holds an older version of the
          // running plan than the server does.
          server.push([{ id: chance.uuid(), table: TABLE, operation: 'update', payload }], 'Ben');
        } else if (chosen && kind === 'rename') await repo.update(chosen.id, { name: 'New' });
        else if (chosen && !chosen.is_active) {
          await repo.update(chosen.id, { is_active: true });
          switchedOn.push(chosen.id);
        }
        await time.pass(wait);
      }
      await meet();
      await time.pass(DAY_MS / 12);
      // What is still noted in the ledger is given up, so that each device falls back to what the
      // server has taken.
      for (const { row_id } of device.ledger) device.repo(TABLE).discardUnsent(row_id);
      await meet();
      // There is always a match, because the plan from the start of the run counts as taken. A
      // refused, parked or unclear plan must not stay on, however late it was chosen.
      const latest = switchedOn.findLast((id) =>
        ['taken', 'delayed'].includes(fates.get(id) ?? 'taken'),
      );
      const isOn = ({ is_active }: { readonly is_active?: unknown }) => is_active;
      for (const each of devices)
        expect(plansOn(each).filter(isOn)).toMatchObject([{ id: latest }]);
      expect(server.rows(TABLE).get(String(latest))).toMatchObject({ is_active: true });
    }),
    { numRuns: 60 },
  );
  server.judge = () => null;
}, 120_000);

it.each([
  ['refuses', { code: 'unknown_error' }],
  ['fails on', new SyncHttpError('Fault', 500)],
])(
  'sends a plan at once while the server %s the one that it replaces, and leaves it on',
  async (...given) => {
    const [, trouble] = given;
    const [device = expect.unreachable()] = devices;
    const [first, last] = [chance.uuid(), chance.uuid()];
    const plan = { client_contract_id: chance.uuid(), is_active: true };
    const isOn = (id: string) => server.rows(TABLE).get(id)?.is_active;
    // Just the first plan meets trouble, either as an answer or as a thrown error. The second must
    // not have to wait behind it.
    server.judge = ({ payload }) => {
      if (payload.id !== first) return null;
      if (trouble instanceof Error) throw trouble;
      return trouble;
    };
    setOnline(true);
    await device.repo(TABLE).create({ ...plan, id: first });
    await time.pass(600_000);
    await device.repo(TABLE).create({ ...plan, id: last });
    await time.pass(10_000);
    // Ten seconds after its creation the new plan is already on at the server, although the one
    // that it replaces has not got through.
    expect(isOn(last)).toBe(true);
    server.judge = () => null;
    await time.pass(600_000);
    // Once the server takes the first plan too, it must arrive switched off. If it came as it was
    // made, the client would have two.
    expect([first, last].map(isOn)).toEqual([false, true]);
  },
);

const moment = fc.record({
  kind: fc.constantFrom(
    ...['assign', 'assign', 'go back', 'go back', 'rename', 'delete', 'switch off'],
    ...['disconnect', 'connect', 'restart', 'hand over'],
  ),
  which: fc.nat({ max: 2 }),
  wait: fc.constantFrom(0, 30, 5000, DAY_MS / 24),
});

/**
 * A fixed sequence with almost no pauses, so that later choices are made while the server still
 * holds back its answers to earlier ones. `which` 1 goes back to the second of the plans that are
 * not running.
 */
const backAndForth = (
  [
    ['assign', 0],
    ['assign', 5000],
    ['assign', 0],
    ['restart', 0],
    ['go back', 0],
    ['assign', 0],
  ] as const
).map(([kind, wait]) => ({ kind, which: 1, wait }));

it('leaves the client the plan that was chosen last, whichever trainer works, and then writes no more', async () => {
  server.heldBackMs = 15_000;
  await fc.assert(
    fc.asyncProperty(fc.array(moment, { minLength: 1, maxLength: 9 }), async (moments) => {
      const plan = { client_contract_id: chance.uuid(), is_active: true };
      const plansOn = ({ store }: Device) =>
        new MirrorReader(store).rows(TABLE, {
          where: { client_contract_id: plan.client_contract_id },
        });
      // The ledgers keep entries of earlier tests and runs, so the number is compared with the one
      // from the start of this run.
      const questions = () => devices.flatMap(({ ledger }) => ledger).length;
      const asked = questions();
      let [device = expect.unreachable(), colleague = expect.unreachable()] = devices;
      // The ids that should be on at the end: one after an assignment or a return, none after the
      // running plan was deleted or switched off. No former plan may step in by itself then.
      let chosen: string[] = [];
      setOnline(true);
      for (const { kind, which, wait } of moments) {
        const repo = device.repo(TABLE);
        const plans = plansOn(device);
        const running = plans.find(({ is_active }) => is_active);
        const former = plans.filter((each) => each !== running)[which];
        if (kind === 'assign') chosen = [String((await repo.create(plan)).id)];
        else if (kind === 'go back' && former) {
          await repo.update(former.id, { is_active: true });
          chosen = [former.id];
        } else if (kind === 'rename') {
          // A new name for a plan is no choice, so `chosen` stays as it is. The edit of the former
          // plan must not switch it on again.
          for (const each of [running, former])
            if (each) await repo.update(each.id, { name: chance.uuid() });
        } else if (kind === 'delete' && running) {
          await repo.delete(running.id);
          chosen = [];
        } else if (kind === 'switch off' && running) {
          await repo.update(running.id, { is_active: false });
          chosen = [];
        } else if (kind === 'disconnect') device.network.online = false;
        else if (kind === 'connect') device.network.online = true;
        else if (kind === 'restart') {
          device.crash();
          await time.finish(device.start());
        } else if (kind === 'hand over') {
          // The meeting comes first, so that the colleague chooses with knowledge of all that was
          // done before. After the swap the later moments act on the other device.
          await meet();
          [device, colleague] = [colleague, device];
        }
        await time.pass(wait);
      }
      await meet();
      const written = server.applied.length;
      // Six quiet hours give delayed work time to show itself; neither they nor another meeting
      // may lead to a write.
      await time.sleep(DAY_MS / 4);
      await meet();
      expect(server.applied.length).toBe(written);
      expect(questions()).toBe(asked);
      const there = server
        .liveRows(TABLE)
        .filter((row) => row.client_contract_id === plan.client_contract_id);
      // The server and both mirrors have to agree, with no second plan that is on in any of them.
      for (const seen of [there, ...devices.map(plansOn)])
        expect(seen.filter((row) => row.is_active).map(({ id }) => id)).toEqual(chosen);
    }),
    {
      numRuns: 60,
      // What has arrived before the program ends is left to chance.
      examples: Array.from({ length: 15 }, (): [typeof backAndForth] => [backAndForth]),
    },
  );
  server.heldBackMs = 0;
}, 60_000);

it('leaves the running plan on when one is noted down that is over, and gives that its days', async () => {
  const [device = expect.unreachable()] = devices;
  const client_contract_id = chance.uuid();
  device.store.storeRows('client_contracts', [
    { id: client_contract_id, client_id: chance.uuid() },
  ]);
  const day = (offset: number) => addDays(todayInZone('UTC', time.now()), offset);
  const plan = { client_contract_id, is_active: true };
  await device.repo(TABLE).create({ ...plan, start_date: day(-20) });
  // This plan ended the day before the running one began. It asks to be switched on, but must be
  // stored as switched off.
  await device.repo(TABLE).create({ ...plan, start_date: day(-40), end_date: day(-21) });
  const plans = new MirrorReader(device.store).rows(TABLE, { where: { client_contract_id } });
  expect(plans.map(({ is_active }) => is_active)).toEqual([true, false]);
  // Day -41 is before both plans, day -30 lies within the one that is over (-40 to -21), and day
  // -20 is the first day of the running one.
  expect([-41, -30, -20].map((at) => selectNutritionPlanForDay(plans, day(at)))).toEqual([
    null,
    plans[1],
    plans[0],
  ]);
});

it.each([
  ['put off', { start_date: 5 }],
  ['switched off', { is_active: false }],
  ['replaced by the former one again', null],
] as const)('gives a plan no past days that is %s minutes after it was made', async (_, change) => {
  const [device = expect.unreachable()] = devices;
  const repo = device.repo(TABLE);
  const day = (offset: number) => addDays(todayInZone('UTC', time.now()), offset);
  const client_contract_id = chance.uuid();
  const plan = { client_contract_id, is_active: true };
  // Made in the third case alone. Its start is nine days back now and 13 days back at the checks,
  // because four days pass until then.
  const former = change ? null : (await repo.create({ ...plan, start_date: day(-9) })).id;
  await time.sleep(3 * DAY_MS);
  // Claims to have begun 20 days ago although it is made just now. For those days the client never
  // had it, so they must not become its own.
  const { id } = await repo.create({ ...plan, start_date: day(-20) });
  await time.pass(60_000);
  if (former) await repo.update(String(former), { is_active: true });
  else if (change && 'start_date' in change)
    await repo.update(String(id), { start_date: day(change.start_date) });
  else await repo.update(String(id), { ...change });
  await time.sleep(DAY_MS);
  // A later edit of another field must not give the plan its past days either.
  await repo.update(String(id), { name: 'Mistaken' });
  const where = { client_contract_id };
  const plans = new MirrorReader(device.store).rows(TABLE, { where, withPast: true });
  const owners = [-15, -3, -2, -1].map((at) => selectNutritionPlanForDay(plans, day(at))?.id);
  // Without a former plan nobody owns the last three days. `former` is null then, while the lookup
  // gives undefined, hence the conversion.
  expect(new Set(owners.slice(1))).toEqual(new Set([former ?? undefined]));
  // Day -15 is before the former plan's start and after the mistaken one's, so an answer here
  // could come from the mistaken plan alone.
  expect(owners[0]).toBeUndefined();
});

// `theirs` is the contract of the plan that began later, `ours` that of the plan to be switched
// on. Null stands for a plan without a contract.
it.each([
  ['made on a phone', null, 'present'],
  ['made on a phone, like its own', null, null],
  ['of the contract', 'present', null],
  ['of the contract that came after its own', 'present', 'former'],
  ['that a former contract has left on', 'former', 'present'],
  ['of a contract that runs beside its own', 'beside', 'present'],
] as const)('switches a plan on where there is a later one %s', async (_, theirs, ours) => {
  const [device = expect.unreachable()] = devices;
  const [client_id, later, chosen] = [chance.uuid(), chance.uuid(), chance.uuid()];
  const [prepared, former, present] = [chance.uuid(), chance.uuid(), chance.uuid()];
  const contracts = { former, present, beside: chance.uuid(), next: chance.uuid() };
  const today = todayInZone('UTC', time.now());
  device.store.storeRows('client_contracts', [
    { id: former, client_id, status: 'active', end_date: addDays(today, -1) },
    { id: present, client_id, status: 'active' },
    { id: contracts.beside, client_id, status: 'active' },
    { id: contracts.next, client_id, status: 'active', start_date: addDays(today, 20) },
  ]);
  // Builds the creation as the server takes it, with the client's user id, so that a plan without
  // a contract can still be found as this client's.
  const planOf = (id: string, contract: keyof typeof contracts | null, fields: object) => {
    const client_contract_id = contract && contracts[contract];
    const payload = { id, user_id: client_id, client_contract_id, company_id: COMPANY, ...fields };
    return { id, table: TABLE, operation: 'create', payload } as const;
  };
  const rows = [
    planOf(later, theirs, { is_active: true, start_date: addDays(today, -10) }),
    planOf(chosen, ours, { is_active: false, start_date: addDays(today, -30) }),
    planOf(prepared, 'next', { is_active: true, start_date: addDays(today, 20) }),
  ];
  server.push(rows, 'Phone');
  await meet();
  // Not heard of here yet.
  const payload = { id: later, description: 'More salad' };
  // This device's copy of the later plan is now out of date, and replacing that plan has to work
  // all the same.
  server.push([{ id: chance.uuid(), table: TABLE, operation: 'update', payload }], 'Ben');
  await device.repo(TABLE).update(chosen, { is_active: true });
  await meet();
  // A contract that runs beside the chosen plan's keeps its own plan. The prepared plan belongs to
  // a contract that begins in 20 days and has to stay on in each case.
  const on = [...(theirs === 'beside' ? [later] : []), chosen, prepared];
  const plans = server.liveRows(TABLE).filter((row) => row.user_id === client_id);
  expect(plans.filter(({ is_active }) => is_active).map(({ id }) => id)).toEqual(on);
  const reader = new MirrorReader(device.store);
  // The plans counted as standing are worked out from rows and contracts, and must be the same
  // ones that are switched on.
  const standing = standingPlans(
    reader.rows(TABLE, { where: { user_id: client_id } }),
    reader.rows('client_contracts', { where: { client_id } }),
    today,
  );
  expect(new Set(standing.map(({ id }) => id))).toEqual(new Set(on));
});

it('goes on with the plan of the last contract when the server refuses the next one', async () => {
  const [device = expect.unreachable()] = devices;
  const [client_id, present] = [chance.uuid(), chance.uuid()];
  const day = (offset: number) => addDays(todayInZone('UTC', time.now()), offset);
  // Three contracts that ended yesterday, each with a plan that is still on. The plans began 90,
  // 60 and 30 days ago.
  const former = [-90, -60, -30].map((from) => ({ id: chance.uuid(), start_date: day(from) }));
  device.store.storeRows('client_contracts', [
    { id: present, client_id, status: 'active' },
    ...former.map(({ id }) => ({ id, client_id, status: 'active', end_date: day(-1) })),
  ]);
  const plans = former.map(({ id: client_contract_id, start_date }) => {
    const payload = { id: chance.uuid(), client_contract_id, start_date, company_id: COMPANY };
    const mutation = { table: TABLE, operation: 'create' } as const;
    return { ...mutation, id: payload.id, payload: { ...payload, is_active: true } };
  });
  server.push(plans, 'Phone');
  await meet();
  // Just the plan of the present contract is refused. Changes to the former plans get through, so
  // they have to be set right after the refusal.
  server.judge = ({ payload }) =>
    payload.client_contract_id === present ? REFUSALS.refused : null;
  await device.repo(TABLE).create({ client_contract_id: present, is_active: true });
  await time.pass(60_000);
  server.judge = () => null;
  await meet();
  const isOn = plans.map(({ id }) => server.rows(TABLE).get(id)?.is_active);
  // The plan that began last, 30 days ago, runs on. The older two must not come back with it.
  expect(isOn).toEqual([false, false, true]);
});

it('gives contracts that run beside each other their plans back when a phone’s is refused', async () => {
  const [device = expect.unreachable()] = devices;
  const [client_id, phones] = [chance.uuid(), chance.uuid()];
  const contracts = [chance.uuid(), chance.uuid()];
  device.store.storeRows(
    'client_contracts',
    contracts.map((id) => ({ id, client_id, status: 'active' })),
  );
  // Each contract has a plan that is on. The third plan has no contract and is off until the
  // device switches it on below.
  const plans = [...contracts, null].map((client_contract_id) => {
    const id = client_contract_id ? chance.uuid() : phones;
    const is_active = client_contract_id !== null;
    const payload = { id, user_id: client_id, client_contract_id, company_id: COMPANY, is_active };
    return { table: TABLE, operation: 'create', id, payload } as const;
  });
  server.push(plans, 'Phone');
  await meet();
  server.judge = ({ payload }) => (payload.id === phones ? REFUSALS.refused : null);
  await device.repo(TABLE).update(phones, { is_active: true });
  await time.pass(60_000);
  server.judge = () => null;
  await meet();
  const isOn = plans.map(({ id }) => server.rows(TABLE).get(id)?.is_active);
  // The phone's plan would have replaced both others. After its refusal both must be on again,
  // since neither contract's plan stands in for the other's.
  expect(isOn).toEqual([true, true, false]);
});
