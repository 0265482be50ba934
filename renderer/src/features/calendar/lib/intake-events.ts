/** One chip a day for food, and one for supplements. */
import { isCoached } from '@shared/contracts/client-calendar';
import { exceptionsByDay } from '@shared/contracts/day-overrides';
import { groupBy } from '@shared/core/group-by';
import { dateOnly, eachDay } from '@shared/days/civil-day';
import { END_OF_DAY, formOnDay } from '@shared/days/past-rows';
import { valuesByDay } from '@shared/metrics/day-values';
import { nutritionBandSide } from '@shared/nutrition/nutrition-band';
import {
  doseOutcome,
  latestConfirmations,
  prescribedAs,
  supplementDaySlotCounts,
  supplementDaySlotResolver,
} from '@shared/supplements/dose-slots';
import { resolveNutritionDays, splitNutritionPlans } from '@/features/nutrition/lib/day-targets';
import { entryTotals } from '@/features/nutrition/lib/diary-entries';
import { formatNumber } from '@/lib/period-captions';
import type { CalendarEvent, DetailItem } from './calendar-event';
import {
  type Composition,
  detailLines,
  hhmm,
  outcomeOf,
  overrideText,
  planStatus,
} from './composition';

/**
 * Yields at most one event a day. Diary entries win over the plan, whose targets then serve as the
 * comparison; a day with neither yields none.
 */
export function nutritionEvents(input: Composition): CalendarEvent[] {
  const { t, from, to } = input;
  const overrides = input.overrides.filter(({ feature }) => feature === 'nutrition');
  // Holds the days that have a plan or an exception to show: has(day) decides further down whether
  // a day without diary entries gets a chip.
  const planned = resolveNutritionDays(
    splitNutritionPlans(input.nutritionPlans),
    overrides,
    from,
    to,
    valuesByDay(input.activeEnergy),
  );
  // Dates are cut to day keys, since they are looked up by the keys of eachDay.
  const diary = groupBy(input.diary, ({ entry_date }) => dateOnly(entry_date));
  const whole = (value: number | null | undefined) => formatNumber(value ?? 0, input.locale);
  // False for a missing number, so that detailLines leaves the line out. A real 0 stays, as "0 g"
  // is a text and not empty.
  const amount = (value: number | null | undefined, unit: string) =>
    typeof value === 'number' && `${whole(value)} ${unit}`;

  return eachDay(from, to).flatMap((day): CalendarEvent | [] => {
    const { plan, targets } = planned.get(day) ?? {};
    // Null becomes undefined, the form in which outcomeOf, planStatus and overrideText expect a
    // day without an exception.
    const override = planned.get(day)?.override ?? undefined;
    const entries = diary.get(day);
    // 0 is no target.
    const kcal = targets?.calories || null;
    const shared = {
      category: 'nutrition',
      dayKey: day,
      // A function, so the texts are built when the details are asked for and not for each day of
      // the range.
      lines: () =>
        detailLines(input, [
          ['plan', plan?.name],
          ['calories', amount(kcal, 'kcal')],
          ['protein', amount(targets?.protein_g, 'g')],
          ['carbs', amount(targets?.carbs_g, 'g')],
          ['fat', amount(targets?.fat_g, 'g')],
          ['override', overrideText(input, override)],
        ]),
    } as const;
    // With a target, a total within the band is a hit; outside it, a past judged day is a miss and
    // today is still pending. Without a target the outcomes stay empty and the day's tone ignores
    // the chip, unless the day is skipped, which counts as excused.
    if (entries) {
      const actual = entryTotals(entries).calories;
      const isMet = nutritionBandSide(actual, kcal) === 'within';
      return {
        ...shared,
        id: `nutrition-actual-${day}`,
        source: 'actual',
        entityId: entries[0]?.id ?? day,
        title: kcal
          ? t('clients.calendar.comparison.kcal', { actual: whole(actual), planned: whole(kcal) })
          : t('clients.calendar.kcalTarget', { calories: whole(actual) }),
        ...(kcal && { comparison: { actual, planned: kcal, isMet } }),
        outcomes: kcal || override?.mode === 'skip' ? [outcomeOf(input, day, isMet, override)] : [],
        items: () =>
          entries.map(({ id, food_name, calories }) => ({
            id,
            title: food_name ?? '',
            meta: amount(calories, 'kcal') || undefined,
          })),
      };
    }
    if (!planned.has(day)) return [];
    // The subtitle appears as soon as one of the three is a number, and whole() prints the missing
    // ones as 0: 150 g of protein alone reads 150, 0, 0.
    const macros = [targets?.protein_g, targets?.carbs_g, targets?.fat_g];
    const [protein, carbs, fat] = macros.map(whole);
    // Nothing was logged, so the outcome is asked for with isDone false: a past judged day is a
    // miss, today or later is pending, a skipped day is excused.
    return {
      ...shared,
      id: `nutrition-plan-${day}`,
      source: 'plan',
      entityId: plan?.id ?? day,
      title: kcal
        ? t('clients.calendar.kcalTarget', { calories: whole(kcal) })
        : t('clients.calendar.nutritionPlanTitle'),
      subtitle: macros.some(Number.isFinite)
        ? t('clients.calendar.macroTooltip', { protein, carbs, fat })
        : undefined,
      status: planStatus(override),
      outcomes: [outcomeOf(input, day, false, override)],
    };
  });
}

/**
 * Total is above 0 at both calls; a total of 0 would read as completed. 2 of 3 is partial, 0 of 3
 * pending.
 */
const progressStatus = (done: number, total: number) => {
  if (done >= total) return 'completed';
  return done > 0 ? 'partial' : 'pending';
};

/**
 * Time goes before title, so doses at the same time sort by name. An item without a time compares
 * as the text "undefined", which lands behind the digits.
 */
const byTime = (a: DetailItem, b: DetailItem) =>
  `${a.meta} ${a.title}`.localeCompare(`${b.meta} ${b.title}`);

/** The denominator is the schedule, never the number of logged rows. */
export function supplementEvents(input: Composition): CalendarEvent[] {
  const { t, from, to, timeZone, overrides } = input;
  const schedules = {
    plans: input.supplementPlans,
    items: input.supplementItems,
    completions: input.doses,
    today: to,
    timeZone,
  };
  // Two schedules for the same day: one with the exceptions applied, one as if there were none.
  // Where the first is empty and the second isn't, an exception has waived the doses.
  const slotsOn = supplementDaySlotResolver({ ...schedules, overrides });
  const usualSlotsOn = supplementDaySlotResolver(schedules);
  const exceptions = exceptionsByDay(overrides, 'supplement');
  // Reduced to the latest confirmations before grouping, so the counts in actual() don't run over
  // the raw rows of input.doses.
  const logged = groupBy(latestConfirmations(input.doses), (row) => dateOnly(row.scheduled_date));
  const nameOf = (item: Composition['supplementItems'][number] | undefined) =>
    item?.name || t('clients.calendar.detail.unnamedSupplement');

  // For a day without logged rows. No slots in either schedule means no chip. Waived slots are
  // excused outright; for the others outcomeOf gets isDone false, which makes a past judged day
  // one single miss, however many doses were due.
  function planned(day: string): CalendarEvent | [] {
    const due = slotsOn(day);
    const isWaived = due.length === 0;
    // An exception that leaves nothing to take keeps the chip of what it waived.
    const slots = isWaived ? usualSlotsOn(day) : due;
    if (!slots[0]) return [];
    return {
      id: `supplement-plan-${day}`,
      category: 'supplement',
      source: 'plan',
      dayKey: day,
      title: t('clients.calendar.doseCount', { count: slots.length }),
      status: isWaived ? 'skipped' : planStatus(exceptions.get(day)),
      entityId: slots[0].planId,
      outcomes: [isWaived ? 'excused' : outcomeOf(input, day, false)],
      // The id joins item and time, because one item can be due several times a day. The name is
      // looked up as of the end of that day, not as the item is called now.
      items: () =>
        slots
          .map(({ itemId, time }) => ({
            id: `${itemId} ${time}`,
            title: nameOf(formOnDay(input.supplementItems, itemId, `${day} ${END_OF_DAY}`)),
            meta: time,
          }))
          .sort(byTime),
    };
  }

  // For a day with at least one logged row. On a day that isn't coached no slots are handed over,
  // so rows aren't measured against a schedule nobody was following.
  function actual(day: string, rows: Composition['doses']): CalendarEvent {
    const { scheduled, taken } = supplementDaySlotCounts(
      isCoached(input, day) ? slotsOn(day) : [],
      day,
      rows,
    );
    // Counts by what doseOutcome makes of a status, not by the stored text.
    const count = (outcome: string) =>
      rows.filter(({ status }) => doseOutcome(status) === outcome).length;
    const shared = {
      id: `supplement-actual-${day}`,
      category: 'supplement',
      source: 'actual',
      dayKey: day,
      entityId: rows[0]?.id ?? day,
      subtitle:
        count('skipped') > 0
          ? t('clients.calendar.detail.skippedCount', { count: count('skipped') })
          : undefined,
      items: () =>
        rows
          .map((row) => ({
            id: row.id,
            title: nameOf(prescribedAs(input.supplementItems, row)),
            meta: hhmm(row.scheduled_time),
            status: row.status?.toLowerCase(),
          }))
          .sort(byTime),
    } as const;
    // One outcome for each scheduled dose, the taken ones first: 2 of 3 on a past judged day give
    // hit, hit, miss, and today hit, hit, pending. No exception is passed to outcomeOf, as slotsOn
    // has already applied it.
    if (scheduled > 0) {
      return {
        ...shared,
        title: t('clients.calendar.comparison.doses', { taken, count: scheduled }),
        status: progressStatus(taken, scheduled),
        comparison: { actual: taken, planned: scheduled, isMet: taken >= scheduled },
        outcomes: Array.from({ length: scheduled }, (_, dose) =>
          outcomeOf(input, day, dose < taken),
        ),
      };
    }
    // Rows without a schedule are measured against themselves: 1 taken of 2 logged is partial. If
    // the usual schedule has doses, a coached day is excused and another unasked. If it has none,
    // the outcomes stay empty and the tone isn't touched.
    return {
      ...shared,
      title: t('clients.calendar.suppsRatio', { completed: count('taken'), total: rows.length }),
      status: progressStatus(count('taken'), rows.length),
      outcomes: usualSlotsOn(day).length > 0 ? [isCoached(input, day) ? 'excused' : 'unasked'] : [],
    };
  }

  // Logged rows displace the plan's chip, so the two never stand side by side on one day.
  return eachDay(from, to).flatMap((day) => {
    const rows = logged.get(day);
    return rows ? actual(day, rows) : planned(day);
  });
}
