import { changesOfOthers, withPastKept } from '@shared/nutrition/plan-writes';
import { rulesOf } from './edit-rules';

const REPLACING = ['is_active', 'start_date', 'deleted_at'];

export const nutritionPlans = rulesOf<'nutrition_plans'>({
  completed: ({ before, change }, { calendarOf }) =>
    withPastKept(before, change, calendarOf({ ...before, ...change }).today),
  /**
   * A contract has one active plan: whichever was activated last, or the one before if that is called
   * off.
   */
  others(id, { before, change }, { reader, calendarOf }) {
    const plan = { ...before, ...change };
    const { client_contract_id, company_id = null } = plan;
    const mayReplace = REPLACING.some((column) => column in change);
    if (!mayReplace || plan.is_template || !client_contract_id) return [];
    const plans = reader.rows('nutrition_plans', {
      where: { client_contract_id, company_id, is_template: { not: true } },
    });
    const { today } = calendarOf(plan);
    return changesOfOthers(plans, id, before, change, today).map(([other, fields]) => ({
      ...fields,
      id: other.id,
    }));
  },
});
