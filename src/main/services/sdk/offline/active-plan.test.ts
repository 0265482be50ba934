import { captureLog } from '@main/testing/captured-log';
import { compareText } from '@shared/core/compare-text';
import { addDays, DAY_MS, eachDay } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { dailyTargetsFor, selectNutritionPlanForDay } from '@shared/nutrition/nutrition-day';
import type { TableRow } from '@shared/sdk/table-row';
import fc from 'fast-check';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { MirrorReader } from '../../persistence/reader/mirror-reader';
import { openTestStore } from '../../persistence/testing/open-test-store';
import { switchNutritionPlans } from '../../sync/switch-nutrition-plans';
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
  for (const device of devices) {
    device.crash();
    device.store.close();
  }
  log.release();
});

const setOnline = (online: boolean) => {
  for (const { network } of devices) network.online = online;
};

/** Each device sends what it has, hears of the other's, and switches plans as after every pull. */
async function meet(): Promise<void> {
  setOnline(true);
  for (const device of [...devices, ...devices]) {
    await time.finish(device.syncEverything());
    await switchNutritionPlans(device.repo(TABLE));
  }
  for (const device of devices) await time.finish(device.syncEverything());
}

/** Of the plans that are switched on, a phone follows the one that began last, or was changed last. */
const onPhone = (plans: readonly TableRow<'nutrition_plans'>[], day: string) =>
  plans
    .filter(({ is_active, start_date }) => is_active && (start_date ?? '') <= day)
    .sort(
      (a, b) => compareText(b.start_date, a.start_date) || compareText(b.updated_at, a.updated_at),
    )[0]?.id;

const stepOf = <Kind extends string>(...kinds: readonly Kind[]) =>
  fc.record({
    device: fc.nat({ max: 1 }),
    kind: fc.constantFrom('assign', 'activate', 'activate', 'deactivate', ...kinds),
    which: fc.nat({ max: 3 }),
    startsIn: fc.constantFrom(0, 0, 2),
    hours: fc.constantFrom(1, 30),
  });

const assign = { device: 0, kind: 'assign', which: 0, startsIn: 0, hours: 1 } as const;
/** Neither device knows that the other has replaced the second plan as well. */
const BOTH_REPLACE = [
  ...[assign, assign, { ...assign, kind: 'meet' }, assign],
  { ...assign, kind: 'activate', device: 1 },
] as const;
const BOTH_ASSIGN = [{ ...assign, device: 1 }, assign] as const;
const RETARGET_EACH = [0, 1].map((which) => ({ ...assign, kind: 'retarget', which }) as const);

it('shows one active plan and one past of a client, whatever was done on devices that were apart', async () => {
  await fc.assert(
    fc.asyncProperty(
      fc.array(stepOf('meet'), { minLength: 2, maxLength: 8 }),
      fc.array(stepOf('rename', 'retarget'), { maxLength: 3 }),
      async (apart, together) => {
        const [client_contract_id, client_id] = [chance.uuid(), chance.uuid()];
        for (const { store } of devices)
          store.storeRows('client_contracts', [{ id: client_contract_id, client_id }]);
        const today = () => todayInZone('UTC', time.now());
        const [begun, noon] = [today(), () => time.sleep(1.5 * DAY_MS - (time.now() % DAY_MS))];
        const plansOn = ({ store }: Device, withPast = false) =>
          new MirrorReader(store).rows(TABLE, { where: { client_contract_id }, withPast });
        const ownersOn = () =>
          devices.map((device) => selectNutritionPlanForDay(plansOn(device), today())?.id);
        /** By the switch alone, as phones read it. */
        const switchedOn = () =>
          devices.map((device) => plansOn(device).filter((plan) => plan.is_active).length);
        const pastsOn = (until: string) =>
          devices.map((device) => {
            const plans = plansOn(device, true);
            return eachDay(begun, addDays(until, -1)).map((day) => {
              const { form, targets } = dailyTargetsFor(plans, day);
              return form?.is_active ? targets?.calories : null;
            });
          });
        const act = async (step: (typeof apart | typeof together)[number]) => {
          const { device: index, kind, which, startsIn } = step;
          const device = devices[index];
          if (!device) throw new Error('No such device');
          const plan = plansOn(device)[which];
          const [repo, start_date] = [device.repo(TABLE), addDays(today(), startsIn)];
          const data = { calories: time.now() % 1e9 };
          if (kind === 'meet') {
            await meet();
            setOnline(false);
          } else if (kind === 'assign')
            await repo.create({ client_contract_id, is_active: true, start_date, data });
          else if (plan && kind === 'rename') await repo.update(plan.id, { name: 'Autumn' });
          else if (plan && kind === 'retarget') await repo.update(plan.id, { data });
          else if (plan) await repo.update(plan.id, { is_active: kind === 'activate' });
        };

        setOnline(false);
        for (const step of apart) {
          await act(step);
          await time.sleep((step.hours * DAY_MS) / 24);
        }
        // No midnight may come between the checks.
        await noon();
        await meet();
        for (const step of together) {
          const [day, pasts] = [today(), pastsOn(today())];
          expect(pasts[0]).toEqual(pasts[1]);
          await act(step);
          await meet();
          expect(pastsOn(day)).toEqual(pasts);
          if (step.hours > 24) await noon();
          await meet();
        }

        const [owner, same] = ownersOn();
        expect(same).toBe(owner);
        if (owner)
          expect(devices.map((device) => onPhone(plansOn(device), today()))).toEqual([
            owner,
            owner,
          ]);
        expect(Math.max(...switchedOn())).toBeLessThanOrEqual(1);
        expect(devices.map(({ ledger }) => ledger)).toEqual([[], []]);

        const written = server.applied.length;
        await meet();
        expect(server.applied.length).toBe(written);

        // The first may only have begun today: then the plan that it has replaced returns.
        for (const most of [1, 0]) {
          const [id] = ownersOn();
          if (id) await devices[0]?.repo(TABLE).update(id, { is_active: false });
          await meet();
          expect(Math.max(...switchedOn())).toBeLessThanOrEqual(most);
        }
      },
    ),
    {
      numRuns: 40,
      examples: [
        [[...BOTH_REPLACE], []],
        [[...BOTH_ASSIGN], RETARGET_EACH],
      ],
    },
  );
}, 60_000);

const either = fc.boolean();
const stories = fc.record({
  again: either,
  deleted: either,
  edited: either,
  away: either,
  cut: either,
  fails: either,
});
const onlineDeletion = {
  again: true,
  deleted: true,
  edited: false,
  away: false,
  cut: true,
  fails: false,
};
const putOff = { ...onlineDeletion, again: false, deleted: false, away: true, fails: true };
const editedAround = { ...putOff, deleted: true, edited: true, cut: false };

it('gives a client back the plan before a wrong one that is called off, however the news travel', async () => {
  await fc.assert(
    fc.asyncProperty(stories, async (story) => {
      const [client_contract_id, client_id] = [chance.uuid(), chance.uuid()];
      for (const { store } of devices)
        store.storeRows('client_contracts', [{ id: client_contract_id, client_id }]);
      const [office, train] = devices;
      if (!office || !train) throw new Error('No such device');
      const repo = office.repo(TABLE);
      const today = () => todayInZone('UTC', time.now());
      const assign = async () => {
        const plan = { client_contract_id, is_active: true, start_date: today() };
        return String((await repo.create(plan)).id);
      };

      await time.sleep(1.5 * DAY_MS - (time.now() % DAY_MS));
      const [older, right] = [await assign(), await assign()];
      if (story.again) await repo.update(older, { is_active: true });
      await meet();
      await time.sleep(3 * DAY_MS);
      if (story.again) await repo.update(right, { is_active: true });
      const wrong = await assign();
      await meet();

      // A colleague hears of every write at once, be it the only one that gets through.
      server.onWrite = () => {
        if (story.cut) office.network.online = false;
        time.after(50, async () => {
          await train.repo(TABLE).pullFromServer();
          await switchNutritionPlans(train.repo(TABLE));
        });
      };
      server.batchLimit = 1;
      const push = server.push.bind(server);
      server.push = (mutations, from) => {
        server.push = push;
        if (story.fails) throw new SyncHttpError('Out of order for a moment', 500);
        return push(mutations, from);
      };
      office.network.online = !story.away;
      if (story.edited) {
        await repo.update(right, { name: 'Spring' });
        await repo.update(wrong, { is_active: true });
      }
      if (story.deleted) await repo.delete(wrong);
      else await repo.update(wrong, { start_date: addDays(today(), 9) });
      if (story.edited) await repo.update(right, { name: 'Autumn' });
      await time.pass(DAY_MS / 24);
      if (story.away) office.network.online = true;
      await time.finish(office.syncEverything());
      server.batchLimit = 200;
      server.onWrite = () => undefined;
      await meet();
      for (const { ledger, store } of devices) {
        const plans = new MirrorReader(store).rows(TABLE, { where: { client_contract_id } });
        const on = plans.filter(({ is_active }) => is_active).map(({ id }) => id);
        expect([on, ledger]).toEqual([[right], []]);
      }
    }),
    { numRuns: 15, examples: [[onlineDeletion], [putOff], [editedAround]] },
  );
}, 60_000);
