import { captureLog } from '@main/testing/captured-log';
import { testId } from '@main/testing/test-id';
import { DAY_MS } from '@shared/days/civil-day';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { RECORDS_FETCHED_MARK } from '../persistence/reader/mirror-reader';
import { openTestStore } from '../persistence/testing/open-test-store';
import { Chance } from '../sdk/offline/simulation/chance';
import { Device } from '../sdk/offline/simulation/device';
import { ModelServer } from '../sdk/offline/simulation/model-server';
import { WorldTime } from '../sdk/offline/simulation/world-time';
import { assignedTwice } from './assigned-twice';
import { switchNutritionPlans } from './switch-nutrition-plans';

const [AYLIN, CONTRACT, TEMPLATE] = [testId(1), testId(2), testId(5)];
const STAFF = { Anna: testId(3), Ben: testId(4) };

const PLAN = { source_template_name: 'Walk', source_template_id: TEMPLATE, status: 'active' };
/** With the column that says what was assigned, and with what ends it. */
const KINDS = [
  ['habits', 'name', { name: 'Walk', is_active: true }, { is_active: false }],
  ['surveys', 'name', { name: 'Walk', is_active: true }, { is_active: false }],
  ['supplement_plans', 'source_template_id', PLAN, { status: 'completed' }],
  [
    'workout_plans',
    'template_id',
    { name: 'Walk', template_id: TEMPLATE },
    { end_date: '2026-03-08' },
  ],
] as const;

let log: ReturnType<typeof captureLog>;
let [time, devices]: [WorldTime, Device[]] = [new WorldTime(), []];
let world: ConstructorParameters<typeof Device>[3];
/** What each user is told since the last look. */
let told: string[];
const news = () => told.splice(0).sort();

beforeEach(() => {
  log = captureLog();
  [time, devices, told] = [new WorldTime(), [], []];
  const tables = [...KINDS.map(([table]) => table), 'nutrition_plans'];
  const server = new ModelServer(() => time.now());
  world = { time, server, chance: new Chance(1), tables };
});
afterEach(() => {
  for (const device of devices) {
    device.crash();
    device.store.close();
  }
  log.release();
});

async function join(name: keyof typeof STAFF): Promise<Device> {
  const person = { userId: STAFF[name], companyId: testId(6) };
  const device = new Device(name, person, await openTestStore(), world);
  const people = Object.entries({ ...STAFF, Aylin: AYLIN });
  device.store.storeRows(
    'profiles',
    people.map(([first_name, id]) => ({ id, first_name })),
  );
  device.store.storeRows('client_contracts', [{ id: CONTRACT, client_id: AYLIN }]);
  device.hooks.afterPull = (table, ids) => {
    for (const { about, code, colleague } of assignedTwice(device.service, table, ids))
      told.push(`${name}: ${about}, ${code}, ${colleague}`);
  };
  devices.push(device);
  await device.start();
  await time.finish(device.syncEverything());
  device.store.setSyncCursor(RECORDS_FETCHED_MARK, new Date(time.now()).toISOString());
  return device;
}

async function assign(device: Device, table: string, fields: object): Promise<string> {
  const { id } = await device.repo(table).create({ ...fields, client_contract_id: CONTRACT });
  await time.pass(DAY_MS / 24);
  return String(id);
}

/** In this order, each computer sends what it has, and switches nutrition plans as after every pass. */
async function meet(...order: readonly Device[]): Promise<void> {
  for (const device of [...order, ...order]) {
    device.network.online = true;
    await time.finish(device.syncEverything());
    await switchNutritionPlans(device.repo('nutrition_plans'));
    await time.pass(60_000);
  }
}

it.each(KINDS)(
  'tells both who have assigned the same of %s apart, once',
  async (table, column, fields, end) => {
    const [anna, ben] = [await join('Anna'), await join('Ben')];
    anna.network.online = false;
    const ids = [await assign(anna, table, fields), await assign(ben, table, fields)];
    await meet(anna, ben);
    expect(news()).toEqual([
      'Anna: Aylin · Walk, assigned_twice, Ben',
      'Ben: Aylin · Walk, assigned_twice, Anna',
    ]);

    anna.crash();
    await anna.start();
    await assign(ben, table, { ...fields, [column]: testId(8) });
    await meet(anna, ben, await join('Anna'));
    expect(news()).toEqual([]);

    for (const id of ids) await anna.repo(table).update(id, end);
    await meet(anna, ben);
    const next = { ...fields, start_date: '2026-03-09' };
    // The second time on purpose.
    await assign(anna, table, next);
    await assign(anna, table, next);
    await meet(anna, ben);
    expect(news()).toEqual([]);
  },
);

it.each([
  ['their own computer', (anna: Device, ben: Device) => meet(ben, anna)],
  [
    "the colleague's, while they are away",
    async (anna: Device, ben: Device) => {
      ben.network.online = false;
      await meet(anna);
      await meet(ben);
    },
  ],
])(
  'tells the author of a nutrition plan that a later one has replaced, once found by %s',
  async (_, find) => {
    const table = 'nutrition_plans';
    const [anna, ben] = [await join('Anna'), await join('Ben')];
    await assign(ben, table, { name: 'Before', is_active: true });
    anna.network.online = false;
    await time.sleep(DAY_MS);
    await assign(ben, table, { name: 'Cut', is_active: true });
    await assign(anna, table, { name: 'Bulk', is_active: true });
    await find(anna, ben);
    await meet(anna, ben);
    expect(news()).toEqual(['Ben: Aylin · Cut, replaced, Anna']);

    await assign(anna, table, { name: 'Hold', is_active: true });
    await meet(anna, ben);
    expect(news()).toEqual([]);
  },
);
