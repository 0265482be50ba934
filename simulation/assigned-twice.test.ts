/*
 * Lets two colleagues assign the same plan to the same contract and one of them take hers back,
 * then checks that the other's plan keeps all its doses. Both devices have their own store but
 * share one model server and one simulated time, which the test moves on by hand. Each joins and
 * syncs before the first assignment, and both sync again before the rows are compared.
 */
import { openTestStore } from '@main/services/persistence/testing/open-test-store';
import { Chance } from '@main/services/sdk/offline/simulation/chance';
import { Device } from '@main/services/sdk/offline/simulation/device';
import { ModelServer } from '@main/services/sdk/offline/simulation/model-server';
import { WorldTime } from '@main/services/sdk/offline/simulation/world-time';
import { captureLog } from '@main/testing/captured-log';
import { testId } from '@main/testing/test-id';
import { expect, it } from 'vitest';

const [PLANS, ITEMS] = ['supplement_plans', 'supplement_plan_items'] as const;
/**
 * Two doses share a name, so merging them by name alone would leave two rows instead of three and
 * fail the last check.
 */
const DOSES = ['Iron', 'Iron', 'Zinc'];

// A plan and its doses reach the server one after the other, so each moment leaves another part known.
it.each([0, 50, 200, 1000])(
  'leaves a colleague every dose when the same plan is taken back %s ms after it was assigned apart',
  async (wait) => {
    const log = captureLog();
    const time = new WorldTime();
    const server = new ModelServer(() => time.now());
    const world = { time, server, chance: new Chance(1), tables: [PLANS, ITEMS] };
    const join = async (name: string, userId: string) => {
      const person = { userId, companyId: testId(1) };
      const device = new Device(name, person, await openTestStore(), world);
      await device.start();
      await time.finish(device.syncEverything());
      return device;
    };
    const [anna, ben] = [await join('Anna', testId(2)), await join('Ben', testId(3))];
    // Contract and template are the same for every caller, so the two plans describe one
    // assignment made twice.
    const assign = async (device: Device) => {
      const template = { client_contract_id: testId(4), source_template_id: testId(5) };
      const { id } = await device.repo(PLANS).create({ ...template, status: 'active' });
      // Awaited one by one, because the final comparison also checks the order of the names.
      for (const name of DOSES) await device.repo(ITEMS).create({ plan_id: id, name });
      return String(id);
    };

    await assign(ben);
    const own = await assign(anna);
    await time.pass(wait);
    // The store may hold a colleague's doses too, so those of her own plan are picked by its id.
    // They go before the plan does.
    for (const { id, plan_id } of anna.store.getRows(ITEMS))
      if (plan_id === own) await anna.repo(ITEMS).delete(String(id));
    await anna.repo(PLANS).delete(own);
    // Gives the deletions a minute of simulated time before the closing sync.
    await time.pass(60_000);
    for (const device of [anna, ben]) await time.finish(device.syncEverything());

    expect(server.liveRows(PLANS)).toHaveLength(1);
    for (const { store } of [anna, ben])
      expect(store.getRows(ITEMS).map(({ name }) => name)).toEqual(DOSES);
    for (const device of [anna, ben]) {
      device.crash();
      device.store.close();
    }
    log.release();
  },
);
