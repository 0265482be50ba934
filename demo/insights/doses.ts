/*
 * Lays out the supplement doses due on given days, marks which were taken, and counts them. The
 * schedule decides which doses exist, and the logged completions only decide their outcome. The
 * timing payload groups one and the same list by time of day and by plan item, so both breakdowns
 * add up to the same totals.
 */
import type { AdherenceWindow } from '@shared/analytics/adherence-window';
import { groupBy } from '@shared/core/group-by';
import { percentOf } from '@shared/core/numbers';
import { dateOnly } from '@shared/days/civil-day';
import type { InsightsAdherencePayload } from '@shared/insights/dose-timing';
import {
  confirmationsOf,
  doseOutcome,
  supplementDaySlotResolver,
} from '@shared/supplements/dose-slots';
import type { Subject } from './subject';

/** Each with the time at which it begins. */
const TIMES_OF_DAY = [
  ['morning', '05:00'],
  ['midday', '11:00'],
  ['afternoon', '14:00'],
  ['evening', '18:00'],
  ['night', '22:00'],
] as const;

/**
 * Takes the last period that has begun by then: '10:59' is morning and '11:00' midday. '03:00'
 * precedes every start and falls to night, and an empty time is unscheduled. Comparing as text
 * needs two-digit hours.
 */
const bucketOf = (time: string): string =>
  time ? (TIMES_OF_DAY.findLast(([, from]) => time >= from)?.[0] ?? 'night') : 'unscheduled';

/** Every dose that the schedules hold for these days, whatever was logged. */
export function scheduledDoses(subject: Subject, days: readonly string[]) {
  const completions = subject.rows('supplement_completions');
  const slotsOn = supplementDaySlotResolver({
    completions,
    plans: subject.rows('supplement_plans'),
    items: subject.rows('supplement_plan_items'),
    overrides: subject.exceptions(days),
    today: subject.today,
    timeZone: subject.zone,
  });
  const logged = groupBy(completions, (row) => dateOnly(row.scheduled_date));
  return days.flatMap((day) => {
    const slots = slotsOn(day);
    const said = confirmationsOf(slots, logged.get(day) ?? []);
    return slots.map((slot) => ({
      ...slot,
      day,
      isTaken: doseOutcome(said.get(slot)?.status) === 'taken',
    }));
  });
}

export function doseCounts(doses: readonly { readonly isTaken: boolean }[]) {
  // Whatever was not taken counts as missed, whether it was declined or never answered.
  const taken = doses.filter(({ isTaken }) => isTaken).length;
  const missed = doses.length - taken;
  return { scheduled: doses.length, taken, missed, miss_rate_pct: percentOf(missed, doses.length) };
}

export function doseTiming(subject: Subject, window: AdherenceWindow): InsightsAdherencePayload {
  // Sorted before grouping so that buckets and items appear in the order of their earliest dose,
  // with doses without a time first.
  const doses = scheduledDoses(subject, window.countableDays).sort((a, b) =>
    a.time.localeCompare(b.time),
  );
  const names = new Map(subject.rows('supplement_plan_items').map(({ id, name }) => [id, name]));
  const { scheduled, taken } = doseCounts(doses);
  return {
    supplements: {
      total_scheduled: scheduled,
      total_taken: taken,
      buckets: [...groupBy(doses, ({ time }) => bucketOf(time))].map(([bucket, own]) => ({
        bucket,
        ...doseCounts(own),
      })),
      items: [...groupBy(doses, ({ itemId }) => itemId)].map(([itemId, own]) => ({
        plan_item_id: itemId,
        name: names.get(itemId) ?? '',
        ...doseCounts(own),
      })),
    },
  };
}
