/*
 * Turns the items of a substance, or a scenario typed in by the user, into lines for the chart.
 * `resolveWindow` comes first and fixes the period as instants in the client's timezone;
 * `baselineOf` then gathers the planned or documented doses, and `substanceCurve` draws them
 * together with the scenarios. Refusals of the model travel as keys through `attempt`, whereas
 * doses that were merely left out are reported as issues beside the result. Days and clock times
 * are always read on the client's clock, since slots are compared as text.
 */
import { sum } from '@shared/core/numbers';
import { addDays, dateOnly, dayCount, HOUR_MS, isDayKey } from '@shared/days/civil-day';
import { dayKeyInZone, localMoment } from '@shared/days/client-day';
import { coversDay } from '@shared/days/day-term';
import { isSameRow } from '@shared/days/past-rows';
import { firstInstantOfDay, localClock, localTimeToInstant } from '@shared/days/zoned-clock';
import {
  ALWAYS,
  isDoseAsked,
  isPlanTaken,
  latestConfirmations,
  otherTimesOf,
  prescribedAs,
  storedPlanSpan,
} from '@shared/supplements/dose-slots';
import { normalizeSupplementSlotTime } from '@shared/supplements/schedule';
import {
  calculateMedicationCurve,
  doseValue,
  MAX_WINDOW_HOURS,
  type MedicationDose,
  type MedicationParameters,
  type MedicationPoint,
  simulationDoses,
  validateParameters,
} from './dose-model';
import {
  documentedMedicationDoses,
  type MedicationCompletion,
  type MedicationData,
  type MedicationSourceIssue,
  plannedMedicationDoses,
  productOf,
  strengthOf,
  type TimeAssumption,
} from './dose-sources';
import { attempt, MedicationError, type MedicationFailure } from './medication-error';
import { numberOf, type Substance } from './substances';

/** Earlier doses still reach into the window with their tails. */
export const LOOKBACK_DAYS = 90;
/**
 * Derived from the limit in hours, so that the check of the days and the clamp in `resolveWindow`
 * cannot drift apart. Scenarios are held to the same limit.
 */
const MAX_WINDOW_DAYS = MAX_WINDOW_HOURS / 24;

export const MODES = ['planned', 'documented', 'simulation'] as const;
export type MedicationMode = (typeof MODES)[number];

/**
 * Days are keys on the client's calendar; `from` and `to` are the matching instants in
 * milliseconds, both inside the window.
 */
export interface MedicationWindow {
  readonly fromDay: string;
  readonly toDay: string;
  readonly timezone: string;
  readonly from: number;
  readonly to: number;
}

/**
 * Returns null for days that are malformed, in the wrong order or too far apart, so a caller has
 * to handle an unusable entry before it asks for doses.
 */
export function resolveWindow(
  fromDay: string,
  toDay: string,
  timezone: string,
): MedicationWindow | null {
  const days = dayCount(fromDay, toDay);
  // The keys need their own test, because a count of NaN would pass both comparisons.
  if (!isDayKey(fromDay) || !isDayKey(toDay) || days < 1 || days > MAX_WINDOW_DAYS) return null;
  const from = firstInstantOfDay(fromDay, timezone).getTime();
  // The last millisecond of the last day, found from the start of the next one. Adding 24 hours
  // instead would miss by an hour on a day with a clock change.
  const end = firstInstantOfDay(addDays(toDay, 1), timezone).getTime() - 1;
  // A clock change can make the longest window an hour longer than the model takes.
  return { fromDay, toDay, timezone, from, to: Math.min(end, from + MAX_WINDOW_HOURS * HOUR_MS) };
}

/**
 * What `baselineOf` found. With a failure the doses are empty, but issues noted before it are
 * still there.
 */
export interface Baseline {
  readonly doses: readonly MedicationDose[];
  /** With the names of the items that have them. */
  readonly issues: ReadonlyMap<MedicationSourceIssue, ReadonlySet<string>>;
  readonly failure?: MedicationFailure | undefined;
}

/**
 * Day and clock time as one key. It must have the same form as the key built from a dose in
 * `isAsked`, or confirmations and planned doses would no longer meet.
 */
const slotOf = ({ scheduled_date, scheduled_time }: MedicationCompletion) =>
  `${dateOnly(scheduled_date)} ${normalizeSupplementSlotTime(scheduled_time)}`;

/** The doses of a substance. With an assumption they are the documented ones, else the planned. */
export function baselineOf(
  substance: Substance,
  { plans, prescriptions, completions, exceptionOn }: MedicationData,
  { fromDay, toDay, timezone }: MedicationWindow,
  assumption: TimeAssumption | null,
): Baseline {
  // Planned doses are generated from here, not from the first day of the window, so that the curve
  // does not begin at zero for someone already taking the substance.
  const firstDay = addDays(fromDay, -LOOKBACK_DAYS);
  const issues = new Map<MedicationSourceIssue, Set<string>>();
  const said = latestConfirmations(completions);
  // One refusal inside discards the doses of all items. The issues are collected in a map outside,
  // so they survive it.
  const { value: doses = [], failure } = attempt(() =>
    substance.items.flatMap(({ item: last, strength: lastStrength }) => {
      const own = said.filter((row) => isSameRow(row.plan_item_id ?? '', last.id));
      // Says for each confirmed slot which prescription it counts for. The entries are later
      // compared by identity, so they must be the very objects from `prescriptions`, not copies.
      const takenAs = new Map(own.map((row) => [slotOf(row), prescribedAs(prescriptions, row)]));
      // Takes in all prescriptions of the same product, not just the item that was mapped, so
      // doses under another prescription of it are part of the curve.
      return prescriptions
        .filter((item) => productOf(item) === productOf(last))
        .flatMap((item) => {
          const forms = plans.filter(({ id }) => isSameRow(id, item.plan_id ?? ''));
          // A prescription whose plan is not in the data adds neither doses nor an issue.
          if (forms.length === 0) return [];
          const strength = strengthOf(item, last, lastStrength);
          // Documented doses come from the confirmations, once per prescription and limited to
          // those that count for it. Planned ones are generated for each matching plan.
          const sources = assumption
            ? [
                documentedMedicationDoses(
                  item,
                  own.filter((row) => takenAs.get(slotOf(row)) === item),
                  timezone,
                  assumption,
                  strength,
                ),
              ]
            : forms.map((plan) =>
                plannedMedicationDoses(item, plan, firstDay, toDay, timezone, strength),
              );
          // A set, because several plans of one prescription can report the same issue.
          const found = new Set(sources.flatMap((source) => [...source.issues]));
          // The last day of the window stands in for today when the span of a plan is worked out.
          const calendar = { today: toDay, timeZone: timezone };
          const begins = forms.map((plan) => storedPlanSpan(plan, calendar)?.from);
          // Day keys start with the year, so comparing them as text compares the dates.
          if (assumption && begins.some((begin) => begin && begin < firstDay))
            found.add('lookback');
          for (const issue of found)
            issues.set(issue, (issues.get(issue) ?? new Set<string>()).add(item.name ?? ''));
          const doses = sources.flatMap((source) => source.doses);
          const otherTimesAt = otherTimesOf(item, prescriptions);
          const prescribed = localMoment(item.created_at, timezone);
          // Decides whether a planned dose belongs to this prescription. Two prescriptions of a
          // product may both plan 08:00; if that slot was confirmed under the first, it is kept
          // there and dropped from the second, so it is not counted twice. Without a confirmation,
          // the day must lie in the prescription's own span and the dose must be asked for at that
          // time.
          const isAsked = ({ time }: MedicationDose) => {
            const day = dayKeyInZone(time, timezone) ?? '';
            const clock = localClock(time, timezone) ?? '';
            const taken = takenAs.get(`${day} ${clock}`);
            const dose = { day, time: clock, earlier: otherTimesAt(clock).earlier };
            const isOwn = taken
              ? taken === item
              : coversDay(item.held ?? ALWAYS, day) &&
                isDoseAsked({ ...item, prescribed }, dose, (at) => takenAs.has(`${day} ${at}`));
            // Applies to confirmed slots as well: an exception for the day can take out the whole
            // plan.
            return isOwn && isPlanTaken(exceptionOn(day), item.plan_id ?? '');
          };
          // Documented doses skip the filter, as they were already assigned to their prescription
          // above.
          return assumption ? doses : doses.filter(isAsked);
        });
    }),
  );
  return { doses, issues, failure };
}

/**
 * Amount, interval and days are kept as the text typed in, so a half-finished entry can be held;
 * they become numbers in `scenarioDoses`.
 */
export interface Scenario {
  readonly id: string;
  readonly label: string;
  readonly amount: string;
  readonly interval: string;
  /** `YYYY-MM-DDTHH:MM` on the client's clock. */
  readonly start: string;
  readonly days: string;
}

/**
 * Turns the entries into doses or throws `medication.invalidDose`. The start must be a clock time
 * that `localTimeToInstant` can resolve to one instant, and so must the end.
 */
export function scenarioDoses(scenario: Scenario, timezone: string): MedicationDose[] {
  const [day = '', clock = ''] = scenario.start.split('T');
  const days = numberOf(scenario.days);
  // The integer test also refuses NaN and fractions, before the number is used to move the day.
  const isValid = Number.isInteger(days) && days >= 1 && days <= MAX_WINDOW_DAYS;
  const start = localTimeToInstant(day, clock, timezone);
  // Moves the calendar day and keeps the clock time, so 7 days across a clock change are 167 or
  // 169 hours, not 168.
  const end = isValid ? localTimeToInstant(addDays(day, days), clock, timezone) : null;
  if (start === null || end === null) throw new MedicationError('medication.invalidDose');
  // One millisecond less keeps out a dose exactly at the end: 7 days at an interval of 24 hours
  // give 7 doses, not 8.
  return simulationDoses(start, end - 1, numberOf(scenario.amount), numberOf(scenario.interval));
}

export interface MedicationChartSeries {
  readonly id: string;
  readonly label: string;
  readonly points: readonly MedicationPoint[];
  /** The line is based on an assumption rather than on the plan. */
  readonly assumption: boolean;
  /**
   * Works out the value from the doses at any instant, so it does not depend on where the drawn
   * points lie.
   */
  valueAt(time: number): number;
}

interface CurveInput {
  readonly baseline: Baseline & Pick<MedicationChartSeries, 'label' | 'assumption'>;
  readonly scenarios: readonly Scenario[];
  readonly window: MedicationWindow;
  readonly parameters: MedicationParameters;
}

/** A scenario fails by itself; any other failure leaves no line at all. */
export function substanceCurve({ baseline, scenarios, window, parameters }: CurveInput) {
  const line = (
    id: string,
    label: string,
    assumption: boolean,
    doses: readonly MedicationDose[],
  ): MedicationChartSeries => ({
    id,
    label,
    assumption,
    points: calculateMedicationCurve(doses, window.from, window.to, parameters),
    // Adds up all doses anew on each call, so the effort grows with their number.
    valueAt: (time) => sum(doses.map((dose) => doseValue(dose, time, parameters))),
  });
  // The parameters are checked even without any doses, so a wrong entry is reported in an empty
  // chart too. A failure found here takes precedence; that of the baseline is used when there is
  // none.
  const { value: series = [], failure = baseline.failure } = attempt(() => {
    validateParameters(parameters);
    return baseline.doses.length > 0
      ? [line('baseline', baseline.label, baseline.assumption, baseline.doses)]
      : [];
  });
  const scenarioErrors: (Pick<Scenario, 'id' | 'label'> & { failure: MedicationFailure })[] = [];
  // A failure above skips the scenarios. A baseline that is merely empty does not, so they can be
  // drawn alone.
  for (const scenario of failure ? [] : scenarios) {
    const { id, label } = scenario;
    // Both the doses and the curve are computed inside `attempt`, so a refusal of either is noted
    // under this scenario and the loop goes on. Scenarios are marked as assumptions because no
    // plan stands behind them.
    const result = attempt(() => line(id, label, true, scenarioDoses(scenario, window.timezone)));
    if (result.failure) scenarioErrors.push({ id, label, failure: result.failure });
    else series.push(result.value);
  }
  return { series, scenarioErrors, failure };
}
