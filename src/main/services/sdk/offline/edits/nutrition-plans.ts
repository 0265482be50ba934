import { finiteOrNull, sum } from '@shared/core/numbers';
import { addDays, dateOnly } from '@shared/days/civil-day';
import { plansBeside } from '@shared/nutrition/contract-plans';
import { nutritionBandSide } from '@shared/nutrition/nutrition-band';
import { inTodaysForm, onlyTargets, resolveDailyTargets } from '@shared/nutrition/plan-data';
import { isWaiting, withWaiting } from '@shared/nutrition/waiting-plan';
import { rulesOf } from './edit-rules';

const TABLE = 'nutrition_plans';

export const nutritionPlans = rulesOf<typeof TABLE>({
  received: (plan) => ({ ...plan, data: inTodaysForm(plan.data) }),
  /** A plan whose first day lies ahead is switched on then: see `startWaitingPlans`. */
  completed({ before, change }, { calendarOf }) {
    const plan = { ...before, ...change };
    if (plan.is_template) return change;
    const { today } = calendarOf(plan);
    const wasWaiting = before !== null && isWaiting(before);
    const isOn = Boolean(change.is_active ?? (before?.is_active || wasWaiting));
    const isAhead = (dateOnly(plan.start_date) ?? today) > today;
    const isSwitched = 'is_active' in change || 'start_date' in change;
    // One that is only noted down afterwards takes no other's place.
    const isOver = !before && (dateOnly(plan.end_date) ?? today) < today;
    const is_active = isOn && !isAhead && !isOver;
    const hasEnded = before && !change.end_date && (dateOnly(plan.end_date) ?? today) < today;
    // Whoever copies or edits the data neither makes a plan wait nor ends that.
    const waits = isSwitched ? isOn && isAhead : wasWaiting;
    return {
      ...change,
      ...(isSwitched && is_active !== Boolean(plan.is_active) && { is_active }),
      ...(change.is_active && !before?.is_active && !plan.start_date && { start_date: today }),
      ...(change.is_active && hasEnded && { end_date: null }),
      ...(waits !== isWaiting(plan) && { data: withWaiting(plan.data, waits) }),
    };
  },
  /** Planned in the evening, the next week doesn't judge a day that was eaten as planned. */
  isDoneToday(plan, { reader, calendarOf }, next) {
    if (!plan.is_active || !next.is_active) return false;
    const { today } = calendarOf(plan);
    const target = resolveDailyTargets(plan.data, today, dateOnly(plan.start_date))?.calories;
    const entries = reader.rows('nutrition_entries', {
      where: { user_id: plan.user_id, entry_date: { gte: today, lt: addDays(today, 1) } },
    });
    const eaten = sum(entries.map(({ calories }) => finiteOrNull(calories) ?? 0));
    return nutritionBandSide(eaten, target) === 'within';
  },
  /** A copy is there for the days on which the plan was in force, and for their targets. */
  kept: (plan) => ({ ...plan, data: onlyTargets(plan.data) }),
  /** A client has one active plan for each contract that runs, whichever was switched on last. */
  others(id, { before, change }, { reader, calendarOf, clientOf }) {
    const plan = { ...before, ...change };
    const { client_contract_id, company_id = null } = plan;
    if (!change.is_active || plan.is_template) return [];
    const { today } = calendarOf(plan);
    const user_id = clientOf(plan) ?? '';
    const contracts = reader.rows('client_contracts', { where: { client_id: user_id } });
    const ids = contracts.map((each) => each.id);
    const anyOf = [
      { client_contract_id: { in: [client_contract_id ?? '', ...ids] } },
      { client_contract_id: null, user_id },
    ];
    const where = { anyOf, company_id, is_template: { not: true } };
    // If the server refuses the plan, the first of them comes back.
    const orderBy = { start_date: 'desc', updated_at: 'desc' } as const;
    const plans = reader.rows(TABLE, { where, orderBy });
    return plansBeside(plans, client_contract_id, contracts, today).flatMap((other) => {
      const hasBegun = (dateOnly(other.start_date) ?? today) <= today;
      const isDue = hasBegun && isWaiting(other);
      // What a phone has prepared for the next contract begins with that.
      const isOn = other.is_active && (hasBegun || other.client_contract_id === client_contract_id);
      if (other.id === id || !(isOn || isDue)) return [];
      const data = isDue && { data: withWaiting(other.data, false) };
      return { id: other.id, is_active: false, ...data };
    });
  },
});
