import { isSameRow, lastKeptDay, lastKeptMoment } from '@shared/days/past-rows';
import { localClock } from '@shared/days/zoned-clock';
import type { TableRow } from '@shared/sdk/table-row';
import { doseTimes, normalizeSupplementSlotTime } from '@shared/supplements/schedule';
import { type Moment, rulesOf } from './edit-rules';

type Item = TableRow<'supplement_plan_items'>;

const confirmedToday = (item: Item, { reader, calendarOf }: Moment) =>
  reader
    .rows('supplement_completions', {
      where: { plan_item_id: item.id, scheduled_date: calendarOf(item).today },
    })
    .map(({ scheduled_time }) => normalizeSupplementSlotTime(scheduled_time));

/** Until when today's earlier forms held. */
const keptToday = (item: Item, { reader, calendarOf }: Moment) =>
  reader
    .rows('supplement_plan_items', { where: { plan_id: item.plan_id ?? null }, withPast: true })
    .filter(({ id }) => isSameRow(id, item.id) && lastKeptDay(id) === calendarOf(item).today)
    .map((past) => lastKeptMoment(past).slice(11));

export const supplementPlanItems = rulesOf<'supplement_plan_items'>({
  // What has changed today was not in force yesterday, whatever became of the confirmation.
  isDoneToday: (item, moment) =>
    confirmedToday(item, moment).length + keptToday(item, moment).length > 0,
  /** The doses that the client has confirmed stay as they were. The others are due as they are now. */
  doneUntil(item, moment, next) {
    const { today, zone } = moment.calendarOf(item);
    const now = localClock(Date.parse(moment.now), zone) ?? '';
    const [hours, nextHours] = [item, next].map((form) => doseTimes(form.scheduled_times));
    const times = confirmedToday(item, moment).flatMap((said) => {
      // Nobody is asked again for a dose that has moved to an hour which has passed.
      const moved = nextHours?.[hours?.indexOf(said) ?? -1] ?? '';
      return moved < now ? [said, moved] : said;
    });
    return `${today} ${['00:00', ...times, ...keptToday(item, moment)].sort().at(-1)}`;
  },
});
