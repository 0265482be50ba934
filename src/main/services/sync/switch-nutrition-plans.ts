import { addDays, ymdUtc } from '@shared/days/civil-day';
import { selectNutritionPlanForDay } from '@shared/nutrition/nutrition-day';
import { z } from 'zod';
import type { MirrorRow } from '../persistence/sdk-storage';
import type { Moment } from '../sdk/offline/edits/edit-rules';
import { activePlans, plansBeside } from '../sdk/offline/edits/nutrition-plans';

interface PlanRepository {
  moment(): Moment;
  update(id: string, fields: MirrorRow): Promise<unknown>;
}

const ofClients = { is_template: { not: true } } as const;

/**
 * Switches on what each client follows today, and off what doesn't count any more. Phones know no other
 * sign of it, and any workstation may give it. Call it with current rows: a colleague may have called a
 * plan off.
 */
export async function switchNutritionPlans(repo: PlanRepository): Promise<void> {
  const moment = repo.moment();
  await startDuePlans(moment, repo);
  await endDoubledPlans(moment, repo);
}

/** Unless they have ended, or another has taken their place meanwhile. */
async function startDuePlans(moment: Moment, repo: PlanRepository) {
  // In some zone it is tomorrow.
  const schedule_start = { lte: addDays(ymdUtc(Date.parse(moment.now)), 1) };
  const waiting = moment.reader.rows('nutrition_plans', {
    where: { schedule_start, is_active: { not: true }, ...ofClients },
    // One that came and went meanwhile never ran, so it doesn't end the plan before it.
    orderBy: { schedule_start: 'desc' },
  });
  for (const plan of waiting) {
    const { today } = moment.calendarOf(plan);
    if ((plan.schedule_start ?? '') > today) continue;
    const owner = selectNutritionPlanForDay(plansBeside(moment, plan), today);
    await repo.update(plan.id, { is_active: owner?.id === plan.id });
  }
}

/** Of several that colleagues have assigned apart, the one that was switched on last takes the others' place. */
async function endDoubledPlans(moment: Moment, repo: PlanRepository) {
  const { reader } = moment;
  // Where its contract isn't known here, nothing tells whose a plan is.
  const doubled = reader.aggregate({
    from: { client_contracts: {}, nutrition_plans: { is_active: true, ...ofClients } },
    sql: `SELECT plan AS id FROM client_contracts JOIN
      (SELECT client_contract_id, max(id) AS plan FROM nutrition_plans GROUP BY 1 HAVING count(*) > 1)
      ON client_contract_id = client_contracts.id`,
    row: z.object({ id: z.string() }),
  });
  for (const plan of doubled.flatMap(({ id }) => reader.get('nutrition_plans', id) ?? [])) {
    const [last, ...others] = activePlans(moment, plan);
    if (last && others.length > 0) await repo.update(last.id, { is_active: true });
  }
}
