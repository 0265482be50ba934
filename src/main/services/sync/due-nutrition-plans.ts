import { addDays, ymdUtc } from '@shared/days/civil-day';
import { resolveClientZone, todayInZone } from '@shared/days/client-day';
import { isPreparedAhead, isUpcoming } from '@shared/nutrition/plan-terms';
import type { MirrorReader } from '../persistence/reader/mirror-reader';
import { clientOfPlan } from '../persistence/reader/of-client';
import type { MirrorRow } from '../persistence/sdk-storage';

interface PlanWrites {
  update(id: string, fields: MirrorRow): Promise<unknown>;
}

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
        start_date: { lte: addDays(ymdUtc(now), 1) },
        is_template: { not: true },
      },
    },
  );
  for (const plan of waiting) {
    const client = clientOfPlan(reader, plan);
    const zone = resolveClientZone(client && reader.get('profiles', client)?.timezone).timezone;
    if (isPreparedAhead(plan, zone) && !isUpcoming(plan, todayInZone(zone, now)))
      await repo.update(plan.id, { is_active: true });
  }
}
