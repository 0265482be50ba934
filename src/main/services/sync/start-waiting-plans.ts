import { addDays, dateOnly, ymdUtc } from '@shared/days/civil-day';
import { planCoversDay } from '@shared/nutrition/plan-terms';
import { isWaiting } from '@shared/nutrition/waiting-plan';
import type { MirrorRow } from '../persistence/sdk-storage';
import type { Moment } from '../sdk/offline/edits/edit-rules';

interface PlanRepository {
  moment(): Moment;
  update(id: string, fields: MirrorRow): Promise<unknown>;
}

/** For so long no computer of a company stays switched off. */
const MOST_DAYS_LATE = 90;

/**
 * Switches on the nutrition plans that were assigned for a day which has come. Any workstation may do
 * it. Call it with current rows: a colleague may have called a plan off.
 */
export async function startWaitingPlans(repo: PlanRepository): Promise<void> {
  const { reader, now, calendarOf } = repo.moment();
  // In some zone it is tomorrow.
  const tomorrow = addDays(ymdUtc(Date.parse(now)), 1);
  const start_date = { gte: addDays(tomorrow, -MOST_DAYS_LATE), lte: tomorrow };
  const begun = reader.rows('nutrition_plans', {
    where: { start_date, is_active: { not: true } },
    orderBy: { start_date: 'desc', updated_at: 'desc' },
  });
  for (const { id } of begun.filter(isWaiting)) {
    // The latest takes the place of those before it.
    const plan = reader.get('nutrition_plans', id);
    if (!plan || !isWaiting(plan)) continue;
    const { today } = calendarOf(plan);
    if ((dateOnly(plan.start_date) ?? today) > today) continue;
    await repo.update(id, { is_active: planCoversDay(plan, today) });
  }
}
