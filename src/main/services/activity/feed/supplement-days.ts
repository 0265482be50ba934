import { groupBy } from '@shared/core/group-by';
import { addDays, dateOnly, eachDay, earlierDay, laterDay } from '@shared/days/civil-day';
import type { TableRow } from '@shared/sdk/table-row';
import {
  doseOutcome,
  latestConfirmations,
  storedPlanSpan,
  supplementDayCounter,
} from '@shared/supplements/dose-slots';
import { dayOverrides, supplementCompletionsInRange, supplementSchedule } from '../schedule-reads';
import { buildSupplementDayRow } from './rows';
import type { FeedRequest, FeedSource } from './source';

/** A page of all kinds spans a few days, so a longer stride would mostly be thrown away. */
const STRIDE_DAYS = 14;

/** The first day with a plan or a recorded dose; null without either. */
function floorOf(
  { reader, userId, today, timeZone }: FeedRequest,
  plans: readonly TableRow<'supplement_plans'>[],
) {
  const firstDose = reader.first('supplement_completions', {
    where: { user_id: userId, scheduled_date: { gte: '' } },
    orderBy: { scheduled_date: 'asc' },
  });
  const starts = plans.map((plan) => storedPlanSpan(plan, { today, timeZone })?.from);
  const days = [...starts, dateOnly(firstDose?.scheduled_date)].flatMap((day) => day ?? []);
  return days.length ? days.reduce(earlierDay) : null;
}

/** Walks the calendar instead of a table: a day on which nothing was logged has its missed doses. */
export function* supplementDaySource(request: FeedRequest): FeedSource {
  const { today } = request;
  const schedule = supplementSchedule(request);
  const earliest = floorOf(request, schedule.plans);
  if (earliest === null) return;
  const floor = laterDay(earliest, request.firstDay);

  for (let to = request.lastDay; to >= floor; to = addDays(to, -STRIDE_DAYS)) {
    const from = laterDay(addDays(to, 1 - STRIDE_DAYS), floor);
    const completions = supplementCompletionsInRange(request, from, to);
    const overrides = dayOverrides(request, 'supplement', from, to);
    const countsOn = supplementDayCounter({ ...schedule, completions, overrides, today });
    const byDay = groupBy(latestConfirmations(completions), (dose) =>
      dateOnly(dose.scheduled_date),
    );
    for (const day of eachDay(from, to).reverse()) {
      const recorded = (outcome: string) =>
        byDay.get(day)?.filter(({ status }) => doseOutcome(status) === outcome).length ?? 0;
      const counts = {
        ...countsOn(day),
        recorded_taken: recorded('taken'),
        recorded_skipped: recorded('skipped'),
      };
      if (counts.scheduled + counts.recorded_taken + counts.recorded_skipped === 0) continue;
      const row = buildSupplementDayRow({ scheduled_date: day, ...counts }, request);
      if (row) yield row;
    }
  }
}
