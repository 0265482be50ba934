/*
 * Plays two colleagues who assign the same things on simulated computers that share one model
 * server and one simulated time. After each pull, a hook passes the ids that came in to
 * `assignedTwice` and notes any letter in `told`. The tests let computers go offline, assign and
 * meet again in a chosen order, then compare the notes with what should have been said.
 */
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
import { startWaitingPlans } from './start-waiting-plans';

const [AYLIN, FELIX, TEMPLATE] = [testId(1), testId(2), testId(5)];
const STAFF = { Anna: testId(3), Ben: testId(4) };

/** The same thing, and what two people may assign apart without being told. */
const [WALK, SWIM, RUN] = [{ name: 'Walk' }, { name: 'Swim' }, { name: 'Run' }];
/**
 * Each `same` agrees in the column by which its table is compared. Of the others, the first goes
 * to Ben and the second to Anna. For habits both are called Run, but Ben's is archived and so
 * doesn't count. The plans without a template have nothing to be compared by, and nutrition plans
 * have no others because any two of them clash.
 */
const KINDS: readonly [table: string, same: object, others: readonly object[]][] = [
  ['habits', WALK, [{ ...RUN, archived_at: '2026-03-01T08:00:00.000Z' }, RUN]],
  ['surveys', WALK, [SWIM, RUN]],
  ['workout_plans', { ...WALK, template_id: TEMPLATE }, [SWIM, RUN]],
  ['supplement_plans', { source_template_name: 'Walk', source_template_id: TEMPLATE }, [{}, {}]],
  ['nutrition_plans', { ...WALK, is_active: true }, []],
];

let log: ReturnType<typeof captureLog>;
let [time, devices]: [WorldTime, Device[]] = [new WorldTime(), []];
let world: ConstructorParameters<typeof Device>[3];
/** What each user is told since the last look. */
let told: string[];
/**
 * Empties the list, so that each expectation sees only what was told since the one before.
 */
const news = () => told.splice(0).sort();

beforeEach(() => {
  log = captureLog();
  [time, devices, told] = [new WorldTime(), [], []];
  const tables = KINDS.map(([table]) => table);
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
  const people = Object.entries({ ...STAFF, Aylin: AYLIN, Felix: FELIX });
  device.store.storeRows(
    'profiles',
    people.map(([first_name, id]) => ({ id, first_name })),
  );
  // A contract has the same id as its client here, which lets `assign` pass a client as
  // `client_contract_id`.
  const contracts = [AYLIN, FELIX].map((client_id) => ({ id: client_id, client_id }));
  device.store.storeRows('client_contracts', contracts);
  // Set before the start, so that the first pull is checked too.
  device.hooks.afterPull = (table, ids) => {
    const letter = assignedTwice(device.service, table, ids);
    if (letter) told.push(`${name}: ${letter.about}, ${letter.colleague}`);
  };
  devices.push(device);
  await device.start();
  await time.finish(device.syncEverything());
  device.store.setSyncCursor(RECORDS_FETCHED_MARK, new Date(time.now()).toISOString());
  return device;
}

async function assign(device: Device, table: string, fields: object, client = AYLIN) {
  await device.repo(table).create({ ...fields, client_contract_id: client });
  // An hour between assignments gives each its own `created_at`, which decides who was second.
  await time.pass(DAY_MS / 24);
}

/** Each computer sends what it has, and switches nutrition plans as after every pass. */
async function meet(...order: readonly Device[]): Promise<void> {
  // Two rounds, because a computer early in the order can't get in the first what a later one has
  // yet to send.
  for (const device of [...order, ...order]) {
    device.network.online = true;
    await time.finish(device.syncEverything());
    await startWaitingPlans(device.repo('nutrition_plans'));
    await time.pass(60_000);
  }
}

it.each(KINDS)(
  'tells of %s only whoever assigned second without having seen the first, and once',
  async (table, same, [one, another]) => {
    // The laptop is a second computer of Anna's. It gets Ben's assignment and her own only after
    // both were made, and must not tell her of a clash that she knew about.
    const [anna, ben, laptop] = [await join('Anna'), await join('Ben'), await join('Anna')];
    laptop.network.online = false;
    await assign(ben, table, same);
    await meet(ben, anna);
    await assign(anna, table, same);
    await meet(anna, ben, laptop);
    expect(news()).toEqual([]);

    // Offline, Anna assigns first and Ben an hour later without seeing hers. Only Ben's own row is
    // later than the colleague's, so Anna hears nothing when his arrives.
    anna.network.online = false;
    await assign(anna, table, same);
    await assign(ben, table, same);
    await meet(anna);
    await meet(ben);
    expect(news()).toEqual(['Ben: Walk · Aylin, Anna']);

    anna.network.online = false;
    await assign(ben, table, same);
    await assign(ben, table, same, FELIX);
    if (one) await assign(ben, table, one);
    await assign(anna, table, same);
    await assign(anna, table, same, FELIX);
    if (another) await assign(anna, table, another);
    await meet(ben);
    // The computer that joins here starts empty and pulls Anna's rows along with Ben's, so it has
    // no older rows of hers to compare and stays silent.
    await meet(anna, await join('Anna'), ben);
    // Two clients make one letter: the facts are 'Walk' and 'Aylin, Felix', and the colleague
    // comes last.
    expect(news()).toEqual(['Anna: Walk · Aylin, Felix, Ben']);
  },
);
