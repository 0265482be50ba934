import { compareText } from '@shared/core/compare-text';
import { addDays, laterDay, ymdUtc } from '@shared/days/civil-day';
import { resolveClientZone, todayInZone } from '@shared/days/client-day';
import { selectNutritionPlanForDay } from '@shared/nutrition/nutrition-day';
import { planCoversDay } from '@shared/nutrition/plan-terms';
import { displayNameOf } from '@shared/people/display-name';
import type { TableRow } from '@shared/sdk/table-row';
import { joinFacts } from '@shared/text/join-facts';
import { z } from 'zod';
import { broadcast } from '../broadcast';
import type { MirrorReader } from '../persistence/reader/mirror-reader';
import { clientOfPlan } from '../persistence/reader/of-client';
import type { MirrorRow } from '../persistence/sdk-storage';
import { eveOf, plansBeside } from '../sdk/offline/edits/nutrition-plans';

type NutritionPlan = TableRow<'nutrition_plans'>;

interface PlanWrites {
  update(id: string, fields: MirrorRow): Promise<unknown>;
}

const ofClients = { is_template: { not: true } } as const;

function calendarOf(reader: MirrorReader, plan: NutritionPlan, now: number) {
  const client = clientOfPlan(reader, plan);
  const zone = resolveClientZone(client && reader.get('profiles', client)?.timezone).timezone;
  return { zone, today: todayInZone(zone, now) };
}

/**
 * Switches on what each client follows today, and off what doesn't count any more. Phones know no other
 * sign of it, and any workstation may give it. Call it with current rows: a colleague may have called a
 * plan off. Returns the plans that lost their place to one which nobody had assigned in view of them.
 */
export async function switchNutritionPlans(
  reader: MirrorReader,
  repo: PlanWrites,
  now: number,
): Promise<readonly NutritionPlan[]> {
  await startDuePlans(reader, repo, now);
  return endDoubledPlans(reader, repo, now);
}

/** Unless they have ended, or another has taken their place meanwhile. */
async function startDuePlans(reader: MirrorReader, repo: PlanWrites, now: number) {
  // In some zone it is tomorrow.
  const schedule_start = { lte: addDays(ymdUtc(now), 1) };
  const waiting = reader.rows('nutrition_plans', {
    where: { schedule_start, is_active: { not: true }, ...ofClients },
    // One that came and went meanwhile never ran, so it doesn't end the plan before it.
    orderBy: { schedule_start: 'desc' },
  });
  for (const plan of waiting) {
    const { today } = calendarOf(reader, plan, now);
    if ((plan.schedule_start ?? '') > today) continue;
    const owner = selectNutritionPlanForDay(plansBeside(reader, plan), today);
    await repo.update(plan.id, { is_active: owner?.id === plan.id });
  }
}

/**
 * Of several that colleagues have assigned apart, the one that was switched on last takes the others' place.
 * No edit changes which that is, so workstations that find them at the same moment don't switch off each
 * other's.
 */
async function endDoubledPlans(reader: MirrorReader, repo: PlanWrites, now: number) {
  const doubled = reader.aggregate({
    from: { client_contracts: {}, nutrition_plans: { is_active: true, ...ofClients } },
    sql: `SELECT plan AS id FROM client_contracts JOIN
      (SELECT client_contract_id, max(id) AS plan FROM nutrition_plans GROUP BY 1 HAVING count(*) > 1)
      ON client_contract_id = client_contracts.id`,
    row: z.object({ id: z.string() }),
  });
  const replaced: NutritionPlan[] = [];
  for (const plan of doubled.flatMap(({ id }) => reader.get('nutrition_plans', id) ?? [])) {
    const calendar = calendarOf(reader, plan, now);
    const plans = plansBeside(reader, plan);
    const onSince = (each: NutritionPlan) =>
      laterDay(each.start_date ?? '', addDays(eveOf(each, plans, calendar), 1));
    // The last may belong to a later contract, and one that is yet to begin takes nobody's place.
    const [last, ...others] = plans
      .filter((each) => each.is_active && !each.deleted_at && planCoversDay(each, calendar.today))
      .sort(
        (a, b) => compareText(onSince(b), onSince(a)) || compareText(b.created_at, a.created_at),
      );
    if (last && others.length > 0) await repo.update(last.id, { is_active: true });
    replaced.push(...others);
  }
  return replaced;
}

/** Tells the windows of a plan that `switchNutritionPlans` has returned. */
export function announceReplaced(reader: MirrorReader, plan: NutritionPlan): void {
  const clientId = clientOfPlan(reader, plan);
  const client = clientId && reader.get('profiles', clientId);
  broadcast('onSyncDeadLetter', {
    table: 'nutrition_plans',
    id: plan.id,
    operation: 'update',
    code: 'replaced',
    permissionReason: null,
    message: null,
    clientId,
    about: joinFacts(client && displayNameOf(client), plan.name),
  });
}
