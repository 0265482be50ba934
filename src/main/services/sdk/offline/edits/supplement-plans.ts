import { dateOnly } from '@shared/days/civil-day';
import { isPlanOpen } from '@shared/supplements/dose-slots';
import { rulesOf } from './edit-rules';

export const supplementPlans = rulesOf<'supplement_plans'>({
  /** One that runs again has no end in the past. */
  completed({ before, change }, { calendarOf }) {
    if (!before || isPlanOpen(before) || !isPlanOpen({ ...before, ...change })) return change;
    const hasEnded = (dateOnly(before.end_date) ?? '9') < calendarOf(before).today;
    return { archived_at: null, ...(hasEnded && { end_date: null }), ...change };
  },
  /** The day on which a plan is closed is its last. */
  isDoneToday: (plan, _, next) => isPlanOpen(plan) && !isPlanOpen(next),
  /** The copy gets a stamp of its own, which no longer tells since when the plan was closed. */
  kept: (plan) =>
    isPlanOpen(plan) ? plan : { ...plan, archived_at: plan.archived_at ?? plan.updated_at },
});
