import { changesDoses, pastDosesToKeep } from '@shared/supplements/item-changes';
import { rulesOf } from './edit-rules';

export const supplementPlanItems = rulesOf<'supplement_plan_items'>({
  others(_id, { before: item, change }, { reader, calendarOf }) {
    const plan = item && reader.get('supplement_plans', item.plan_id ?? '');
    if (!plan || !(change.deleted_at || changesDoses(item, change))) return [];
    const siblings = reader.rows('supplement_plan_items', { where: { plan_id: plan.id } });
    const { today, zone } = calendarOf(plan);
    const past = pastDosesToKeep(item, plan, siblings, today, zone);
    return past ? [past] : [];
  },
});
