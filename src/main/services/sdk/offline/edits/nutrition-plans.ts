import { changesOfOthers, withPastKept } from '@shared/nutrition/plan-writes';
import { ofClient } from '../../../persistence/reader/of-client';
import { rulesOf } from './edit-rules';

const REPLACING = ['is_active', 'start_date', 'deleted_at'];

export const nutritionPlans = rulesOf<'nutrition_plans'>({
  completed: ({ before, change }, { calendarOf }) =>
    withPastKept(before, change, calendarOf({ ...before, ...change }).today),
  /**
   * A client has one active plan: whichever was activated last, or the one before if that is called
   * off.
   */
  others(id, { before, change }, { reader, calendarOf }) {
    const plan = { ...before, ...change };
    const { client_contract_id: contract, company_id = null } = plan;
    const client =
      plan.user_id ?? (contract && reader.get('client_contracts', contract)?.client_id);
    const mayReplace = REPLACING.some((column) => column in change);
    if (!mayReplace || plan.is_template || !client) return [];
    const plans = reader.rows('nutrition_plans', {
      where: { company_id, is_template: { not: true }, ...ofClient(reader, client) },
    });
    const { today } = calendarOf(plan);
    return changesOfOthers(plans, id, before, change, today).map(([other, fields]) => ({
      ...fields,
      id: other.id,
    }));
  },
});
