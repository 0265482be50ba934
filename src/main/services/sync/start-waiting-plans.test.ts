/*
 * Checks with random edits that startWaitingPlans switches on, day after day, the plan that
 * selectNutritionPlanForDay named beforehand. A run assigns and changes the plans of one contract
 * through the repository, notes the plan expected for today and the days up to five ahead, then
 * lets the clock run a day at a time and compares.
 */
import { addDays, DAY_MS, eachDay } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { selectNutritionPlanForDay } from '@shared/nutrition/nutrition-day';
import fc from 'fast-check';
import { expect, it } from 'vitest';
import { MirrorReader } from '../persistence/reader/mirror-reader';
import { COMPANY, eachDevice } from '../sdk/offline/testing/each-device';
import { startWaitingPlans } from './start-waiting-plans';

const test = eachDevice();
const today = () => todayInZone('UTC', test.time.now());

const edit = fc.record({
  kind: fc.constantFrom('assign', 'assign', 'put off', 'switch on', 'switch off'),
  which: fc.nat(2),
  startsIn: fc.constantFrom(0, 2, 4),
});

it('begins on its day the plan that the screens have announced for it', async () => {
  const repo = test.repo('nutrition_plans');
  await fc.assert(
    fc.asyncProperty(fc.array(edit, { minLength: 2, maxLength: 4 }), async (edits) => {
      // The runs share one store, so each takes a new contract, and `where` keeps the plans of
      // earlier runs out.
      const [client_contract_id, client_id] = [crypto.randomUUID(), crypto.randomUUID()];
      test.store.storeRows('client_contracts', [{ id: client_contract_id, client_id }]);
      const where = { client_contract_id };
      const plans = () => new MirrorReader(test.store).rows('nutrition_plans', { where });
      for (const { kind, which, startsIn } of edits) {
        await test.time.pass(60_000);
        const start_date = addDays(today(), startsIn);
        // Where there are fewer plans than `which` asks for, the id is undefined and any edit but
        // an assignment is skipped.
        const id = plans()[which]?.id;
        if (kind === 'assign')
          await repo.create({ ...where, company_id: COMPANY, is_active: true, start_date });
        else if (id)
          await repo.update(
            id,
            kind === 'put off' ? { start_date } : { is_active: kind === 'switch on' },
          );
      }
      // Read before any day passes, so that the expectation can't follow what startWaitingPlans
      // changes later.
      const announced = eachDay(today(), addDays(today(), 5)).map(
        (day) => selectNutritionPlanForDay(plans(), day)?.id,
      );
      for (const id of announced) {
        await startWaitingPlans(repo);
        expect(
          plans().find((plan) => plan.is_active && (plan.start_date ?? '') <= today())?.id,
        ).toBe(id);
        await test.time.pass(DAY_MS);
      }
    }),
  );
});
