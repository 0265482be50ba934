import { addDays, ymdUtc } from '@shared/days/civil-day';
import { resolveClientZone, todayInZone } from '@shared/days/client-day';
import { selectNutritionPlanForDay } from '@shared/nutrition/nutrition-day';
import type { MirrorReader } from '../persistence/reader/mirror-reader';
import { clientOfPlan } from '../persistence/reader/of-client';
import type { MirrorRow } from '../persistence/sdk-storage';
import { plansBeside } from '../sdk/offline/edits/nutrition-plans';

interface PlanWrites {
  update(id: string, fields: MirrorRow): Promise<unknown>;
}

/**
 * Switches on the nutrition plans whose first day has come, unless they have ended or another has taken
 * their place meanwhile. Phones know no other sign of it, and any workstation may give it. Call it with
 * current rows: a colleague may have called the plan off.
 */
export async function startDuePlans(
  reader: MirrorReader,
  repo: PlanWrites,
  now: number,
): Promise<void> {
  // In some zone it is tomorrow.
  const schedule_start = { lte: addDays(ymdUtc(now), 1) };
  const waiting = reader.rows('nutrition_plans', {
    where: { schedule_start, is_active: { not: true }, is_template: { not: true } },
    // One that came and went meanwhile never ran, so it doesn't end the plan before it.
    orderBy: { schedule_start: 'desc' },
  });
  for (const plan of waiting) {
    const client = clientOfPlan(reader, plan);
    const zone = resolveClientZone(client && reader.get('profiles', client)?.timezone).timezone;
    const today = todayInZone(zone, now);
    if ((plan.schedule_start ?? '') > today) continue;
    const owner = selectNutritionPlanForDay(plansBeside(reader, plan), today);
    await repo.update(plan.id, { is_active: owner?.id === plan.id });
  }
}
