/*
 * Checks by random runs that two trainers who assign the same supplements and habit to one client,
 * each offline, end up with a single assignment. In a run both devices assign, take up to five
 * random steps and then sync, after which their rows must match the server's. The client's pages
 * are then computed from the server's rows. Devices, server and clock outlive a run, so each run
 * draws a new client and looks only at that client's rows.
 */
import { openTestStore } from '@main/services/persistence/testing/open-test-store';
import { Chance } from '@main/services/sdk/offline/simulation/chance';
import { Device } from '@main/services/sdk/offline/simulation/device';
import { ModelServer } from '@main/services/sdk/offline/simulation/model-server';
import { WorldTime } from '@main/services/sdk/offline/simulation/world-time';
import { captureLog } from '@main/testing/captured-log';
import { testId } from '@main/testing/test-id';
import { todayInZone } from '@shared/days/client-day';
import type { TableName } from '@shared/sdk/generated/tables';
import type { TableRow } from '@shared/sdk/table-row';
import fc from 'fast-check';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { PHONE_PAGES } from './client-phone';

const [PLANS, ITEMS, HABITS] = ['supplement_plans', 'supplement_plan_items', 'habits'] as const;
const [COMPANY, TEMPLATE] = [testId(1), testId(2)];
/** What each makes of a dose. */
const DOSES: Readonly<Record<string, Record<string, unknown>>> = {
  Anna: { amount: 2, unit: 'g' },
  Ben: { amount: 3, dosage: '500 mg' },
};
const log = captureLog();
const time = new WorldTime();
const server = new ModelServer(() => time.now());
const chance = new Chance(1);
const devices: Device[] = [];

beforeAll(async () => {
  const world = { time, server, chance, tables: [PLANS, ITEMS, HABITS] };
  for (const [index, name] of ['Anna', 'Ben'].entries()) {
    // Both belong to one company. Their ids come from 10 and 11, apart from 1 and 2, which the
    // company and the template use.
    const person = { userId: testId(10 + index), companyId: COMPANY };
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

/**
 * Drops empty columns, so that a row with amount 2, unit 'g' and a null dosage equals Anna's entry
 * in `DOSES`.
 */
const said = (columns: object) =>
  Object.fromEntries(Object.entries(columns).filter(([, value]) => value != null));

const setOnline = (online: boolean) => {
  for (const { network } of devices) network.online = online;
};

/**
 * Anna syncs before Ben in each round, so she can get what he sends in the next round at the
 * earliest; one round would not do. Both devices are left online.
 */
async function meet(): Promise<void> {
  setOnline(true);
  for (let round = 0; round < 4; round++) {
    for (const device of devices) await time.finish(device.syncEverything());
    await time.pass(60_000);
  }
}

/**
 * `device` is an index into `devices`: 0 is Anna, 1 is Ben. The list may be empty, which leaves
 * the two bare assignments.
 */
const someSteps = fc.array(
  fc.record({
    device: fc.nat({ max: 1 }),
    kind: fc.constantFrom('dose', 'note', 'remove', 'add', 'take back', 'meet'),
  }),
  { maxLength: 5 },
);

it('asks a client once for what two trainers assign apart, whatever each then makes of it', async () => {
  await fc.assert(
    fc.asyncProperty(someSteps, async (steps) => {
      const [client_contract_id, client_id] = [chance.uuid(), chance.uuid()];
      // The rows created below name only the contract, while `rowsOn` looks for the client's id.
      // This row ties the two together, on each device.
      for (const { store } of devices)
        store.storeRows('client_contracts', [{ id: client_contract_id, client_id }]);
      const rowsOn = ({ store }: Device, table: string) =>
        store.getRows(table).filter((row) => row.user_id === client_id);
      const assign = async (device: Device) => {
        const { id } = await device.repo(PLANS).create({
          client_contract_id,
          source_template_id: TEMPLATE,
          status: 'active',
          assigned_by: device.person.userId,
          assigned_at: new Date(time.now()).toISOString(),
        });
        // Iron is there twice on purpose: joining the two plans must neither double the items to
        // six nor merge the two of one plan.
        for (const name of ['Iron', 'Iron', 'Zinc'])
          await device.repo(ITEMS).create({ plan_id: id, name, amount: 1 });
        await device.repo(HABITS).create({ client_contract_id, name: 'Water', is_active: true });
      };
      const act = async (device: Device, kind: string) => {
        // Read anew at each step, since a sync or a removal may have changed what is there. With
        // no row left, the id becomes the text 'undefined', which belongs to none.
        const [[plan], [item]] = [rowsOn(device, PLANS), rowsOn(device, ITEMS)];
        const [planId, itemId] = [String(plan?.id), String(item?.id)];
        if (kind === 'meet') await meet();
        if (kind === 'dose') await device.repo(ITEMS).update(itemId, DOSES[device.name] ?? {});
        if (kind === 'note') await device.repo(PLANS).update(planId, { notes: device.name });
        if (kind === 'remove') await device.repo(ITEMS).delete(itemId);
        if (kind === 'add' && plan)
          await device.repo(ITEMS).create({ plan_id: planId, name: 'Magnesium', amount: 1 });
        // Removes the items and then their plan, but not the habit. That is why 'Water' is
        // expected at the end whatever the steps were.
        if (kind === 'take back') {
          for (const { id } of rowsOn(device, ITEMS)) await device.repo(ITEMS).delete(String(id));
          await device.repo(PLANS).delete(planId);
        }
      };

      const asked = () => devices.flatMap(({ ledger }) => ledger).length;
      // Settles what an earlier run left behind, so that the ledgers are counted from a quiet
      // state.
      await meet();
      setOnline(false);
      const before = asked();
      for (const device of devices) await assign(device);
      for (const { device, kind } of steps) {
        await time.sleep(60_000);
        const actor = devices[device];
        if (actor) await act(actor, kind);
        // `meet` has put both devices online; the steps after it are again taken apart.
        if (kind === 'meet') setOnline(false);
      }
      await meet();

      const rows = <Table extends TableName>(table: Table) =>
        server.liveRows(table).filter((row) => row.user_id === client_id) as TableRow<Table>[];
      const takers = new Set(
        steps.flatMap(({ kind, device }) => (kind === 'take back' ? device : [])),
      );
      // A plan must survive if nobody took it back, or if one trainer did and the two never met in
      // between: Ben's own copy is then untouched by Anna's removal. After a meeting both share
      // one plan, so a single removal may end it. If both took it back, none is required.
      const isWanted =
        takers.size === 0 || (takers.size === 1 && !steps.some(({ kind }) => kind === 'meet'));
      expect(rows(PLANS).length).toBeLessThanOrEqual(1);
      if (isWanted) expect(rows(PLANS)).toHaveLength(1);
      for (const device of devices)
        for (const table of [PLANS, ITEMS, HABITS])
          expect(
            rowsOn(device, table)
              .map(({ id }) => id)
              .sort(),
          ).toEqual(
            rows(table)
              .map(({ id }) => id)
              .sort(),
          );
      const today = todayInZone('Europe/Berlin', time.now());
      expect(PHONE_PAGES['to tick'](rows, today)).toEqual(['Water']);
      // Amount 1 is a dose that nobody changed. Any other must be wholly Anna's or wholly Ben's:
      // amount 3 with unit 'g' would be a mixture and fails.
      for (const { amount, unit, dosage } of rows(ITEMS))
        if (amount !== 1)
          expect(Object.values(DOSES)).toContainEqual(said({ amount, unit, dosage }));
      // Magnesium depends on how often 'add' was drawn, so it is left out. Iron, Iron and Zinc
      // remain, three at most.
      const doses = PHONE_PAGES['to take'](rows, today).filter((name) => name !== 'Magnesium');
      expect(doses.length).toBeLessThanOrEqual(3);
      // `examples` below contains the empty list, so this case does not depend on chance. Joining
      // two equal assignments must lose no item and add nothing to either ledger.
      if (steps.length === 0) {
        expect(doses).toEqual(['Iron', 'Iron', 'Zinc']);
        expect(asked()).toBe(before);
      }
    }),
    { numRuns: Number(process.env.QUORVANDEL_LIVES ?? 30), seed: 1, examples: [[[]]] },
  );
}, 120_000);
