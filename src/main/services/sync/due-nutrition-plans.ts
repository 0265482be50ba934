import { addDays, ymdUtc } from '@shared/days/civil-day';
import { resolveClientZone, todayInZone } from '@shared/days/client-day';
import { selectNutritionPlanForDay } from '@shared/nutrition/nutrition-day';
import { isPreparedAhead } from '@shared/nutrition/plan-terms';
import type { MirrorReader } from '../persistence/reader/mirror-reader';
import { clientOfPlan, ofClient } from '../persistence/reader/of-client';
import type { MirrorRow } from '../persistence/sdk-storage';

interface PlanWrites {
  update(id: string, fields: MirrorRow): Promise<unknown>;
}

/** Every workstation may be off over the holidays. What has waited longer is somebody's old draft. */
const WAITS_DAYS = 31;

/**
 * Switches on the nutrition plans whose first day has come. Phones know no other sign of it, and any
 * workstation may give it. Call it with current rows: a colleague may have called the plan off.
 */
export async function startDuePlans(
  reader: MirrorReader,
  repo: PlanWrites,
  now: number,
): Promise<void> {
  const waiting = reader.fields(
    'nutrition_plans',
    ['start_date', 'user_id', 'client_contract_id', 'is_active', 'archived_at', 'updated_at'],
    {
      where: {
        is_active: false,
        archived_at: null,
        // In some zone it is tomorrow.
        start_date: { gte: addDays(ymdUtc(now), -WAITS_DAYS), lte: addDays(ymdUtc(now), 1) },
        is_template: { not: true },
      },
    },
  );
  for (const plan of waiting) {
    const client = clientOfPlan(reader, plan);
    const zone = resolveClientZone(client && reader.get('profiles', client)?.timezone).timezone;
    if (!client || !isPreparedAhead(plan, zone)) continue;
    const plans = reader.rows('nutrition_plans', {
      withPast: true,
      where: { is_template: { not: true }, ...ofClient(reader, client) },
    });
    // It may have ended meanwhile, or a newer plan may have come in its place.
    const owner = selectNutritionPlanForDay(plans, todayInZone(zone, now));
    if (owner?.id === plan.id) await repo.update(plan.id, { is_active: true });
  }
}
