import { captureLog } from '@main/testing/captured-log';
import { compareText } from '@shared/core/compare-text';
import { addDays, DAY_MS } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { selectNutritionPlanForDay } from '@shared/nutrition/nutrition-day';
import type { TableRow } from '@shared/sdk/table-row';
import fc from 'fast-check';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { MirrorReader } from '../../persistence/reader/mirror-reader';
import { openTestStore } from '../../persistence/testing/open-test-store';
import { startDuePlans } from '../../sync/due-nutrition-plans';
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

/** Each device sends what it has, and then hears of the other's. */
async function meet(): Promise<void> {
  setOnline(true);
  for (const device of [...devices, ...devices]) await time.finish(device.syncEverything());
}

/** Of the plans that are switched on, a phone follows the one that began last, or was changed last. */
const onPhone = (plans: readonly TableRow<'nutrition_plans'>[], day: string) =>
  plans
    .filter(({ is_active, start_date }) => is_active && (start_date ?? '') <= day)
    .sort(
      (a, b) => compareText(b.start_date, a.start_date) || compareText(b.updated_at, a.updated_at),
    )[0]?.id;

const step = fc.record({
  device: fc.nat({ max: 1 }),
  kind: fc.constantFrom('assign', 'activate', 'activate', 'deactivate', 'meet'),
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

it('shows one active plan of a client, whatever devices that were apart have activated', async () => {
  await fc.assert(
    fc.asyncProperty(fc.array(step, { minLength: 2, maxLength: 8 }), async (steps) => {
      const client_contract_id = chance.uuid();
      const today = () => todayInZone('UTC', time.now());
      const plansOn = ({ store }: Device) =>
        new MirrorReader(store).rows(TABLE, { where: { client_contract_id } });
      const ownersOn = () =>
        devices.map((device) => selectNutritionPlanForDay(plansOn(device), today())?.id);
      /** By the switch alone, as phones read it. */
      const switchedOn = () =>
        devices.map((device) => plansOn(device).filter((plan) => plan.is_active).length);
      const startAll = async () => {
        for (const device of devices)
          await startDuePlans(new MirrorReader(device.store), device.repo(TABLE), time.now());
      };

      for (const { device: index, kind, which, startsIn, hours } of steps) {
        const device = devices[index];
        if (!device) throw new Error('No such device');
        const plan = plansOn(device)[which];
        const repo = device.repo(TABLE);
        if (kind === 'meet') {
          await meet();
          setOnline(false);
        } else if (kind === 'assign') {
          const start_date = addDays(today(), startsIn);
          await repo.create({ client_contract_id, is_active: true, start_date });
        } else if (plan) await repo.update(plan.id, { is_active: kind === 'activate' });
        await time.sleep((hours * DAY_MS) / 24);
      }
      // No midnight may come between the checks.
      await time.sleep(1.5 * DAY_MS - (time.now() % DAY_MS));
      await meet();
      await startAll();
      await meet();
      const [owner, same] = ownersOn();
      expect(same).toBe(owner);
      if (owner)
        expect(devices.map((device) => onPhone(plansOn(device), today()))).toEqual([owner, owner]);
      expect(devices.map(({ ledger }) => ledger)).toEqual([[], []]);

      const written = server.applied.length;
      await meet();
      expect(server.applied.length).toBe(written);

      // What is typed into a plan that another has replaced doesn't bring it back.
      for (const { id } of devices.slice(0, 1).flatMap(plansOn)) {
        await devices[0]?.repo(TABLE).update(id, { description: 'From the train' });
        await time.sleep(1000);
      }
      await meet();
      expect(ownersOn()).toEqual([owner, owner]);

      // The first may only have begun today: then the plan that it has replaced returns.
      for (const most of [1, 0]) {
        const [id] = ownersOn();
        if (id) await devices[0]?.repo(TABLE).update(id, { is_active: false });
        await meet();
        expect(Math.max(...switchedOn())).toBeLessThanOrEqual(most);
      }
    }),
    { numRuns: 40, examples: [[[...BOTH_REPLACE]]] },
  );
}, 60_000);
