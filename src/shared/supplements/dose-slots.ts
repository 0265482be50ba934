/**
 * The doses that a client has on a day, and how many of them were taken. Every figure about doses
 * comes from here, so that no two screens disagree about a denominator.
 */

import {
  exceptionsByDay,
  type ReplacingException,
  replacementId,
} from '../contracts/day-overrides';
import { compareText } from '../core/compare-text';
import { groupBy } from '../core/group-by';
import { addDays, dateOnly } from '../days/civil-day';
import { addedLater, type ClientDay, dayKeyInZone, localMoment, wasOver } from '../days/client-day';
import { coversDay, type DayTerm, overlap } from '../days/day-term';
import { latestUpdated } from '../days/latest-updated';
import {
  END_OF_DAY,
  formOnDay,
  formsOf,
  isPastRow,
  isSameRow,
  lastKeptMoment,
} from '../days/past-rows';
import type { RowFields } from '../sdk/table-row';
import {
  doseTimes,
  isPlanOpen,
  normalizeSupplementSlotTime,
  supplementItemDueTest,
  supplementPlanSpan,
} from './schedule';

export type SupplementPlanFields = RowFields<
  'supplement_plans',
  | 'id'
  | 'status'
  | 'start_date'
  | 'end_date'
  | 'assigned_at'
  | 'archived_at'
  | 'created_at'
  | 'updated_at'
  | 'deleted_at'
>;
export type SupplementItemFields = RowFields<
  'supplement_plan_items',
  | 'id'
  | 'plan_id'
  | 'rrule_string'
  | 'specific_dates'
  | 'scheduled_times'
  | 'created_at'
  | 'deleted_at'
>;
type ItemForm = Pick<SupplementItemFields, 'id' | 'scheduled_times'>;
export type DoseConfirmation = RowFields<
  'supplement_completions',
  'plan_item_id' | 'scheduled_date' | 'scheduled_time' | 'status' | 'updated_at' | 'deleted_at'
>;

/** An active plan without an end date ends on `today`. */
export interface SupplementSchedules extends ClientDay {
  readonly plans: readonly SupplementPlanFields[];
  readonly items: readonly SupplementItemFields[];
  readonly overrides?: readonly ReplacingException[];
  /** A dose that was confirmed stays one of its day, though its item has changed on it. */
  readonly completions?: readonly DoseConfirmation[];
}

export interface SupplementDoseSlot {
  readonly planId: string;
  readonly itemId: string;
  /** `HH:MM`, or empty for an item without dose times. */
  readonly time: string;
  /** At which the same dose was due before or after its item has changed. */
  readonly otherTimes?: readonly string[];
}

export interface SupplementDayCounts {
  readonly scheduled: number;
  readonly taken: number;
  readonly skipped: number;
}

/** One confirmation for each item, day and time: a later one corrects those before it. */
export function latestConfirmations<Row extends DoseConfirmation>(rows: readonly Row[]): Row[] {
  const bySlot = groupBy(
    rows.filter((row) => !row.deleted_at),
    (row) =>
      [
        row.plan_item_id,
        dateOnly(row.scheduled_date),
        normalizeSupplementSlotTime(row.scheduled_time),
      ].join(),
  );
  return [...bySlot.values()].flatMap((slot) => latestUpdated(slot) ?? []);
}

/** The form of its item in which a dose was taken. */
export function prescribedAs<Item extends { readonly id: string }>(
  items: readonly Item[],
  dose: RowFields<
    'supplement_completions',
    'plan_item_id' | 'scheduled_date' | 'scheduled_time' | 'completed_at'
  >,
): Item | undefined {
  const { completed_at: at, scheduled_time } = dose;
  const time = at ? END_OF_DAY : normalizeSupplementSlotTime(scheduled_time);
  const moment = `${dateOnly(dose.scheduled_date) ?? ''} ${time}`;
  return formOnDay(items, dose.plan_item_id ?? '', moment, at ?? undefined);
}

export function doseOutcome(status: string | null | undefined): 'taken' | 'skipped' | null {
  const word = status?.toUpperCase();
  if (word === 'TAKEN' || word === 'COMPLETED') return 'taken';
  return word === 'SKIPPED' ? 'skipped' : null;
}

export const replacementPlanId = (
  override: Pick<ReplacingException, 'mode' | 'payload'> | null | undefined,
): string | null => (override ? replacementId(override, 'supplement') : null);

/** The days that other forms of a row leave to it (see `formsOf`): all of them where it has no others. */
export interface Held {
  readonly held?: DayTerm | undefined;
}

export const ALWAYS: DayTerm = { from: null, to: null };

/** The days of a stored plan on the client's calendar, and the one from which its rules count. */
export function storedPlanSpan(
  { held = ALWAYS, ...plan }: SupplementPlanFields & Held,
  { today, timeZone }: ClientDay,
) {
  // Until when a closed plan without an end ran says its past: any later edit moves the plan's stamp.
  const hasEnded = held.from && !isPlanOpen(plan);
  const span = supplementPlanSpan(
    {
      startDate: plan.start_date,
      endDate: plan.end_date,
      assignedDay: dayKeyInZone(plan.assigned_at, timeZone),
      archivedDay: dayKeyInZone(plan.archived_at, timeZone),
      updatedDay: hasEnded ? null : dayKeyInZone(plan.updated_at, timeZone),
      status: plan.status,
      deleted: Boolean(plan.deleted_at) && !isPastRow(plan),
    },
    today,
  );
  const bound = overlap(span, held);
  return (
    span && bound && { anchor: span.from, from: bound.from ?? span.from, to: bound.to ?? span.to }
  );
}

/**
 * What was added to a running plan, or got another schedule, is due from then on, not from the plan's
 * first day. The day on which a form changes is its last, since doses were taken before.
 */
export function storedItemSpan(
  { held = ALWAYS, created_at }: Pick<SupplementItemFields, 'created_at'> & Held,
  plan: SupplementPlanFields & Held,
  client: ClientDay,
) {
  const span = storedPlanSpan(plan, client);
  const assigned = plan.assigned_at ?? plan.created_at;
  const bound = overlap(span, {
    from: held.from ?? addedLater(created_at, assigned, client.timeZone),
    to: held.to && addDays(held.to, 1),
  });
  return span && bound && { ...span, from: bound.from ?? span.from, to: bound.to ?? span.to };
}

/** At which a dose was due in the next form of its item. What both have in common stays the same dose. */
function timeIn(next: readonly string[], own: readonly string[], time: string): string | undefined {
  if (next.includes(time)) return time;
  const left = own.filter((each) => !next.includes(each));
  return next.filter((each) => !own.includes(each))[left.indexOf(time)];
}

/** The times of a dose in one form after the other, up to that in which it was added or removed. */
function follow(
  time: string,
  own: readonly string[],
  [next, ...others]: readonly (readonly string[])[],
): readonly string[] {
  const moved = next && timeIn(next, own, time);
  return next && moved !== undefined ? [moved, ...follow(moved, next, others)] : [];
}

/** Tells of an item's doses when each was due before the item had this form, and when since. */
export function otherTimesOf(item: ItemForm, items: readonly ItemForm[]) {
  const forms = items
    .filter(({ id }) => isSameRow(id, item.id))
    .sort((a, b) => compareText(lastKeptMoment(a), lastKeptMoment(b)));
  const times = forms.map(({ scheduled_times }) => doseTimes(scheduled_times));
  const place = forms.findIndex(({ id }) => id === item.id);
  const [earlier, later] = [times.slice(0, place).reverse(), times.slice(place + 1)];
  const own = times[place] ?? [];
  // An hour that another of its doses has now is none of this one any more.
  const moved = (time: string, forms: readonly (readonly string[])[]) =>
    follow(time, own, forms).filter((each) => !own.includes(each));
  return (time: string) => ({ earlier: moved(time, earlier), later: moved(time, later) });
}

interface Dose {
  readonly day: string;
  readonly time: string;
  /** At which it was due in earlier forms of its item. */
  readonly earlier: readonly string[];
}

/**
 * Whether a dose counts on its day. On that on which its item was prescribed or has changed, none does whose
 * hour had passed before, and none a second time that was confirmed at its earlier hour.
 */
export function isDoseAsked(
  { prescribed, held }: { readonly prescribed: string } & Held,
  { day, time, earlier }: Dose,
  isConfirmed: (time: string) => boolean,
): boolean {
  const isMoved = held?.from === day && earlier.some(isConfirmed);
  return isConfirmed(time) || !(isMoved || wasOver(day, time, prescribed));
}

/** On the day of a change an item asks for what it asks for since, as the client's phone does. */
function scheduledItems({ plans, items, completions = [], ...client }: SupplementSchedules) {
  const itemsByPlan = groupBy(formsOf(items), ({ form }) => form.plan_id);
  const said = completions.filter((row) => !row.deleted_at);
  const saidOn = groupBy(said, (row) => dateOnly(row.scheduled_date));
  return formsOf(plans).flatMap(({ form, held: ofPlan, current: plan }) =>
    (itemsByPlan.get(plan?.id) ?? []).flatMap(({ form: item, held, current }) => {
      const span = plan && storedItemSpan({ ...item, held }, { ...form, held: ofPlan }, client);
      if (!span) return [];
      const schedule = { rruleString: item.rrule_string, specificDates: item.specific_dates };
      const fires = supplementItemDueTest(schedule, span.anchor);
      const itemId = (current ?? item).id;
      // Read for the forms whose days are asked about: an item that is often changed has many.
      const readDoses = () => {
        const otherTimesAt = otherTimesOf(item, items);
        return doseTimes(item.scheduled_times).map((time) => {
          const { earlier, later } = otherTimesAt(time);
          const moved = earlier.length + later.length > 0 && { otherTimes: [...earlier, ...later] };
          return { slot: { planId: plan.id, itemId, time, ...moved }, time, earlier };
        });
      };
      let doses: ReturnType<typeof readDoses> | undefined;
      const prescribed = localMoment(item.created_at, client.timeZone);
      const isConfirmed = (day: string) => {
        const own = saidOn.get(day)?.filter((row) => isSameRow(row.plan_item_id ?? '', item.id));
        const times = own?.map((row) => normalizeSupplementSlotTime(row.scheduled_time)) ?? [];
        return (time: string) => times.includes(time);
      };
      return {
        planId: plan.id,
        slotsOn(day: string) {
          if (day < span.from || day > span.to || !fires(day)) return [];
          const [isSaid, isHeld] = [isConfirmed(day), coversDay(held, day)];
          doses ??= readDoses();
          return doses.flatMap(({ slot, ...dose }) => {
            const isAsked = isHeld && isDoseAsked({ prescribed, held }, { ...dose, day }, isSaid);
            return isAsked || isSaid(dose.time) ? slot : [];
          });
        },
      };
    }),
  );
}

/** Whether a plan's doses are due on a day with this exception. */
export const isPlanTaken = (
  override: Pick<ReplacingException, 'mode' | 'payload'> | null | undefined,
  planId: string,
): boolean => override?.mode !== 'skip' && (replacementPlanId(override) ?? planId) === planId;

/** Prepares plans and overrides once; the returned function is cheap enough for hundreds of days. */
export function supplementDaySlotResolver(
  input: SupplementSchedules,
): (day: string) => SupplementDoseSlot[] {
  const items = scheduledItems(input);
  const exceptions = exceptionsByDay(input.overrides ?? [], 'supplement');
  return (day) =>
    items
      .filter((item) => isPlanTaken(exceptions.get(day), item.planId))
      .flatMap((item) => item.slotsOn(day))
      .filter(({ itemId, time }, place, all) =>
        // Of a dose that two forms have, the later one counts.
        all.slice(0, place).every((slot) => slot.time !== time || !isSameRow(slot.itemId, itemId)),
      );
}

/** The one dose that a confirmation is for. Given late, it may name the time to which the dose has moved. */
function doseOf(row: DoseConfirmation, slots: readonly SupplementDoseSlot[]) {
  const said = normalizeSupplementSlotTime(row.scheduled_time);
  const own = slots.filter(({ itemId }) => isSameRow(row.plan_item_id ?? '', itemId));
  return (
    own.find(({ time }) => time === said) ??
    own.find(({ time, otherTimes }) => time === '' || otherTimes?.includes(said))
  );
}

/** What the client last said of each dose of a day. */
export const confirmationsOf = <Row extends DoseConfirmation>(
  slots: readonly SupplementDoseSlot[],
  ofDay: readonly Row[],
) =>
  new Map(
    [...groupBy(ofDay, (row) => doseOf(row, slots))].map(([slot, rows]) => [
      slot,
      latestUpdated(rows),
    ]),
  );

export function supplementDaySlotCounts(
  slots: readonly SupplementDoseSlot[],
  day: string,
  completions: readonly DoseConfirmation[],
): SupplementDayCounts {
  const ofDay = completions.filter(
    (row) => !row.deleted_at && dateOnly(row.scheduled_date) === day,
  );
  const said = confirmationsOf(slots, ofDay);
  const outcomes = slots.map((slot) => doseOutcome(said.get(slot)?.status));
  return {
    scheduled: slots.length,
    taken: outcomes.filter((outcome) => outcome === 'taken').length,
    skipped: outcomes.filter((outcome) => outcome === 'skipped').length,
  };
}

/** The counts of any day, with the confirmations sorted into days once instead of for each. */
export function supplementDayCounter(
  input: SupplementSchedules & { readonly completions: readonly DoseConfirmation[] },
): (day: string) => SupplementDayCounts {
  const slotsOn = supplementDaySlotResolver(input);
  const byDay = groupBy(input.completions, (row) => dateOnly(row.scheduled_date));
  return (day) => supplementDaySlotCounts(slotsOn(day), day, byDay.get(day) ?? []);
}

export const totalDoseCounts = (days: readonly SupplementDayCounts[]): SupplementDayCounts =>
  days.reduce(
    (total, day) => ({
      scheduled: total.scheduled + day.scheduled,
      taken: total.taken + day.taken,
      skipped: total.skipped + day.skipped,
    }),
    { scheduled: 0, taken: 0, skipped: 0 },
  );
