import { rulesOf } from './edit-rules';

export const supplementPlanItems = rulesOf<'supplement_plan_items'>({
  isDoneToday(item, { reader, calendarOf }) {
    const { today: scheduled_date } = calendarOf(item);
    const where = { plan_item_id: item.id, scheduled_date };
    return reader.count('supplement_completions', { where }) > 0;
  },
});
