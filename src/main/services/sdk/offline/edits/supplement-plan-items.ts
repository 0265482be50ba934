import { isSameRow, lastKeptDay } from '@shared/days/past-rows';
import { localClock } from '@shared/days/zoned-clock';
import type { TableRow } from '@shared/sdk/table-row';
import { normalizeSupplementSlotTime } from '@shared/supplements/schedule';
import { type Moment, rulesOf } from './edit-rules';

type Item = TableRow<'supplement_plan_items'>;

const confirmedToday = (item: Item, { reader, calendarOf }: Moment) =>
  reader.rows('supplement_completions', {
    where: { plan_item_id: item.id, scheduled_date: calendarOf(item).today },
  });

export const supplementPlanItems = rulesOf<'supplement_plan_items'>({
  isDoneToday(item, moment) {
    if (confirmedToday(item, moment).length > 0) return true;
    // What has changed today was not in force yesterday, whatever became of the confirmation.
    const { reader, calendarOf } = moment;
    const where = { plan_id: item.plan_id ?? null };
    return reader
      .rows('supplement_plan_items', { where, withPast: true })
      .some(({ id }) => isSameRow(id, item.id) && lastKeptDay(id) === calendarOf(item).today);
  },
  /** The client may have taken the next dose early. */
  doneUntil(item, moment) {
    const { today, zone } = moment.calendarOf(item);
    const times = confirmedToday(item, moment).map(({ scheduled_time }) =>
      normalizeSupplementSlotTime(scheduled_time),
    );
    const last = [localClock(Date.parse(moment.now), zone) ?? '', ...times].sort().at(-1);
    return `${today} ${last}`;
  },
});
