/** Turns plans and confirmations into doses. What would have to be guessed is an issue instead. */

import { compareText } from '@shared/core/compare-text';
import { groupBy } from '@shared/core/group-by';
import { isText } from '@shared/core/guards';
import { jsonValue } from '@shared/core/json-column';
import { finiteOrNull } from '@shared/core/numbers';
import { dayCount, eachDay, earlierDay, isDayKey, laterDay } from '@shared/days/civil-day';
import { dayKeyInZone, instantMs } from '@shared/days/client-day';
import { isSameRow, lastKeptMoment, withoutTime } from '@shared/days/past-rows';
import { localTimeToInstant } from '@shared/days/zoned-clock';
import type { RowFields, TableRow } from '@shared/sdk/table-row';
import {
  doseOutcome,
  type Held,
  latestConfirmations,
  storedItemSpan,
} from '@shared/supplements/dose-slots';
import { isPlanOpen, supplementItemDueTest } from '@shared/supplements/schedule';
import { parseUnitInput } from '@shared/supplements/units';
import { parseInputNumber } from '@/lib/format';
import { amountInMg, MAX_DOSES, type MedicationDose } from './dose-model';
import { faithfulRule } from './faithful-rule';
import { MedicationError } from './medication-error';

export type MedicationPlan = TableRow<'supplement_plans'> & Held;
export type MedicationItem = TableRow<'supplement_plan_items'> & Held;
export type MedicationCompletion = TableRow<'supplement_completions'>;

export interface MedicationData {
  /** In all forms that they have had. */
  readonly plans: readonly MedicationPlan[];
  readonly prescriptions: readonly MedicationItem[];
  /** As they were prescribed last. */
  readonly items: readonly MedicationItem[];
  readonly completions: readonly MedicationCompletion[];
  exceptionOn(day: string): RowFields<'day_overrides', 'mode' | 'payload'> | null;
}

export type MedicationSourceIssue =
  'amount' | 'strength' | 'time' | 'rule' | 'history' | 'lookback';

export const TIME_ASSUMPTIONS = ['none', 'scheduled', 'recorded'] as const;
export type TimeAssumption = (typeof TIME_ASSUMPTIONS)[number];

export interface SourceDoses {
  readonly doses: readonly MedicationDose[];
  readonly issues: ReadonlySet<MedicationSourceIssue>;
}

const MAX_DAYS = 733;
const CLOCK = /^([01]\d|2[0-3]):[0-5]\d$/;

const without = (...issues: MedicationSourceIssue[]): SourceDoses => ({
  doses: [],
  issues: new Set(issues),
});

/** What the user has to enter, now that the dose in milligrams is unknown. */
const missingOf = ({ amount }: MedicationItem) =>
  (finiteOrNull(amount) ?? 0) > 0 ? 'strength' : 'amount';

/** The active dose that a text such as "1.000 mg" names. Nobody writes one with three decimals. */
function activeDose(dosage: string) {
  const [, digits = '', unit = ''] = /^([\d.,]+)(\D.*|)$/.exec(dosage.trim()) ?? [];
  const amount = parseInputNumber(digits, {}, '.,') ?? Number.NaN;
  return { amount, unit: parseUnitInput(unit) };
}

/** What a row asks for under another name, by another maker or in another unit is another product. */
export const productOf = ({ id, name, brand, unit }: MedicationItem): string =>
  [withoutTime(id), name, brand, parseUnitInput(unit ?? '')].join();

/** Each product as it was prescribed last. */
export const lastPrescribed = (items: readonly MedicationItem[]): MedicationItem[] =>
  [...groupBy(items, productOf).values()].flatMap(
    (forms) =>
      forms.toSorted((a, b) => compareText(lastKeptMoment(a), lastKeptMoment(b))).at(-1) ?? [],
  );

/** The strength is that of the product as prescribed last. Before, it may have had another active dose. */
export function strengthOf(item: MedicationItem, last: MedicationItem, strength?: number) {
  if (!strength || !item.dosage || !last.dosage || item.dosage === last.dosage) return strength;
  const [before, now] = [activeDose(item.dosage), activeDose(last.dosage)];
  const inMg = ({ amount, unit }: typeof now) => amountInMg(amount, unit) ?? Number.NaN;
  const share = before.unit === now.unit ? before.amount / now.amount : inMg(before) / inMg(now);
  return strength * share;
}

/** An instant of null is a dose without a usable time. */
function dosesAt(
  instants: readonly (number | null)[],
  amountMg: number,
  found: MedicationSourceIssue[],
): SourceDoses {
  const doses = instants.flatMap((time) => (time === null ? [] : { time, amountMg }));
  if (doses.length > MAX_DOSES) throw new MedicationError('medication.tooManyEvents');
  return { doses, issues: new Set(doses.length < instants.length ? [...found, 'time'] : found) };
}

/** Null for anything but a list of texts. Some writers encoded the JSON more than once. */
function textList(column: unknown): string[] | null {
  if (column === null || column === undefined) return [];
  let value: unknown = column;
  while (isText(value)) value = jsonValue(value);
  return Array.isArray(value) && value.every(isText) ? value : null;
}

export function plannedMedicationDoses(
  item: MedicationItem,
  plan: MedicationPlan,
  fromDay: string,
  toDay: string,
  timezone: string,
  strengthMgPerUnit?: number,
): SourceDoses {
  const amountMg = amountInMg(finiteOrNull(item.amount), item.unit, strengthMgPerUnit);
  if (amountMg === null) return without(missingOf(item));
  const times = [...new Set(textList(item.scheduled_times))];
  if (times.length === 0 || !times.every((time) => CLOCK.test(time))) return without('time');
  const rule = faithfulRule(item.rrule_string, timezone);
  const dates = textList(item.specific_dates);
  if (!rule || !dates?.every(isDayKey)) return without('rule');
  const span = storedItemSpan(item, plan, { today: toDay, timeZone: timezone });
  if (!span) return without();

  // Nothing is modelled after the day on which a plan was closed, even where its end date is later.
  const closedOn = isPlanOpen(plan)
    ? null
    : dayKeyInZone(plan.archived_at ?? plan.updated_at, timezone);
  const end = earlierDay(span.to, closedOn ?? toDay);
  const [first, last] = [laterDay(span.from, fromDay), earlierDay(end, toDay)];
  if (dayCount(first, last) > MAX_DAYS) throw new MedicationError('medication.invalidWindow');
  const isDue = supplementItemDueTest(
    { rruleString: rule.text, specificDates: dates },
    span.anchor,
  );
  const instants = eachDay(first, last)
    .filter(isDue)
    .flatMap((day) =>
      times
        .map((time) => localTimeToInstant(day, time, timezone))
        .filter((instant) => instant === null || instant <= rule.limit || dates.includes(day)),
    );
  return dosesAt(instants, amountMg, span.from < fromDay ? ['lookback'] : []);
}

const HAS_OFFSET = /(Z|[+-]\d\d:\d\d)$/;

export function documentedMedicationDoses(
  item: MedicationItem,
  completions: readonly MedicationCompletion[],
  timezone: string,
  assumption: TimeAssumption,
  strengthMgPerUnit?: number,
): SourceDoses {
  const taken = latestConfirmations(
    completions.filter(
      (row) =>
        isSameRow(row.plan_item_id ?? '', item.id) &&
        row.plan_id === item.plan_id &&
        row.user_id === item.user_id,
    ),
  ).filter(({ status }) => doseOutcome(status) === 'taken');
  if (taken.length === 0) return without();
  if (assumption === 'none') return without('history');
  const amountMg = amountInMg(finiteOrNull(item.amount), item.unit, strengthMgPerUnit);
  if (amountMg === null) return without('history', missingOf(item));

  const instants = taken.map(({ completed_at, scheduled_date, scheduled_time }) => {
    if (assumption === 'recorded')
      return HAS_OFFSET.test(completed_at ?? '') ? instantMs(completed_at) : null;
    return localTimeToInstant(
      scheduled_date?.slice(0, 10) ?? '',
      scheduled_time?.slice(0, 5) ?? '',
      timezone,
    );
  });
  return dosesAt(instants, amountMg, ['history']);
}
