import { addDays, ymdUtc } from '@shared/days/civil-day';
import { resolveClientZone, todayInZone } from '@shared/days/client-day';
import { isPreparedAhead, isUpcoming } from '@shared/nutrition/plan-terms';
import type { MirrorReader } from '../persistence/reader/mirror-reader';
import { clientOfPlan } from '../persistence/reader/of-client';
import type { MirrorRow } from '../persistence/sdk-storage';
import { isWaiting, WAITS_DAYS } from '../sdk/offline/edits/nutrition-plans';

interface PlanWrites {
  update(id: string, fields: MirrorRow): Promise<unknown>;
}

/**
 * Switches on the nutrition plans whose first day has come, unless something else has taken their place:
 * then they are off for good. Phones know no other sign of it, and any workstation may give it. Call it
 * with current rows: a colleague may have called the plan off.
 */
export async function startDuePlans(
  reader: MirrorReader,
  repo: PlanWrites,
  now: number,
): Promise<void> {
  const waiting = reader.fields(
    'nutrition_plans',
    [
      'company_id',
      'start_date',
      'user_id',
      'client_contract_id',
      'is_active',
      'archived_at',
      'updated_at',
    ],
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
    const today = todayInZone(zone, now);
    if (!isPreparedAhead(plan, zone) || isUpcoming(plan, today)) continue;
    await repo.update(plan.id, { is_active: isWaiting(reader, plan, { today, zone }) });
  }
}
