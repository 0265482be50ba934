/** One compartment with first-order elimination and optional first-order absorption. */

import { isFiniteNumber } from '@shared/core/guards';
import { HOUR_MS } from '@shared/days/civil-day';
import { parseUnitInput } from '@shared/supplements/units';
import { MedicationError } from './medication-error';

export const MAX_DOSES = 10_000;
/**
 * 366 days of 24 hours.
 */
export const MAX_WINDOW_HOURS = 8784;
export const MIN_HALF_LIFE_HOURS = 1 / 60;
const MAX_AMOUNT_MG = 1e9;
const MAX_SAMPLES = 12_000;
/**
 * Bounds the samples times the doses. With 4,236 doses, no more than 2,832 instants fit.
 */
const MAX_EVALUATIONS = 12_000_000;
const GRID_STEPS = 1500;

export interface MedicationDose {
  readonly time: number;
  readonly amountMg: number;
}

export interface MedicationParameters {
  readonly halfLifeHours: number;
  readonly absorptionHalfLifeHours?: number;
  /** Given together with `distributionLitres`, it turns amounts into concentrations. */
  readonly bioavailability?: number;
  readonly distributionLitres?: number;
}

export interface MedicationPoint {
  readonly time: number;
  /** mg, or mg/L. */
  readonly value: number;
}

/**
 * NaN fails every comparison, so both checks refuse it without a test of their own.
 */
const isWithin = (value: number, min: number, max: number) => value >= min && value <= max;
const isPositive = (value: number, max: number) => value > 0 && value <= max;

export function validateParameters({
  halfLifeHours,
  absorptionHalfLifeHours: absorption,
  bioavailability,
  distributionLitres: litres,
}: MedicationParameters): void {
  // Bioavailability and litres are valid only as a pair, since one without the other gives no
  // concentration. The lower bound of the half-life also keeps the rates finite.
  const isValid =
    isWithin(halfLifeHours, MIN_HALF_LIFE_HOURS, MAX_WINDOW_HOURS) &&
    (absorption === undefined || isPositive(absorption, MAX_WINDOW_HOURS)) &&
    (bioavailability === undefined
      ? litres === undefined
      : litres !== undefined && isPositive(bioavailability, 1) && isWithin(litres, 0.001, 100_000));
  if (!isValid) throw new MedicationError('medication.invalidParameters');
}

/** Rates per hour. `ka` is null when a dose is present at once. */
function kinetics({
  halfLifeHours,
  absorptionHalfLifeHours,
  bioavailability,
  distributionLitres,
}: MedicationParameters) {
  const ke = Math.LN2 / halfLifeHours;
  const ka = absorptionHalfLifeHours === undefined ? null : Math.LN2 / absorptionHalfLifeHours;
  // The general formulas divide by the difference of the rates.
  const isLimit = ka !== null && Math.abs(ka - ke) < 1e-9;
  // Without the pair for concentrations the scale is 1 and values stay in mg. The peak is where
  // absorption and elimination balance: half-lives of 5 and 2.5 hours give rates with a ratio of
  // 2, and a peak after 5 hours.
  return {
    ke,
    ka,
    scale: bioavailability && distributionLitres ? bioavailability / distributionLitres : 1,
    peakHours: ka === null ? 0 : isLimit ? 1 / ka : Math.log(ka / ke) / (ka - ke),
    /** The share of a dose that is in the body after so many hours. */
    share(hours: number): number {
      const left = Math.exp(-ke * hours);
      if (ka === null) return left;
      // For equal rates the general formula would be zero divided by zero, so its limit is used.
      // With 5 and 2.5 hours, the share after 5 hours is 2 * (0.5 - 0.25) = 0.5.
      return isLimit ? ka * hours * left : (ka / (ka - ke)) * (left - Math.exp(-ka * hours));
    },
  };
}

export function doseValue(
  dose: MedicationDose,
  time: number,
  parameters: MedicationParameters,
): number {
  // A dose has no effect before its own time. A negative number of hours would make the
  // exponentials grow instead.
  if (time < dose.time) return 0;
  const { share, scale } = kinetics(parameters);
  return Math.max(0, dose.amountMg * share((time - dose.time) / HOUR_MS) * scale);
}

/**
 * Includes both ends: from 0.125 to 2 in steps of 0.125 makes 16 values. The steps in use are
 * exact binary fractions, so the length comes out whole.
 */
const steps = (first: number, last: number, step: number) =>
  Array.from({ length: (last - first) / step + 1 }, (_, index) => first + index * step);

/** In half-lives after a dose. Without them a coarse grid would stretch minutes into hours. */
const DECAY_SAMPLES = [
  ...steps(0.125, 2, 0.125),
  ...steps(2.25, 4, 0.25),
  ...steps(4.5, 8, 0.5),
  ...steps(9, 12, 1),
  ...steps(14, 24, 2),
];
/**
 * Multiples of the longer of the two half-lives, which follow the slow tail when absorption and
 * elimination differ widely.
 */
const SLOW_SAMPLES = [0.25, 0.5, 1, 2, 3, 4, 6, 8, 12, 24];

/**
 * Chooses the times at which the curve is drawn: an even grid, plus points around and after each
 * dose where the value changes fast. The set merges equal instants, so doses at the same time cost
 * no extra samples.
 */
function sampleInstants(
  doses: readonly MedicationDose[],
  from: number,
  to: number,
  parameters: MedicationParameters,
): Float64Array {
  const { halfLifeHours: own, absorptionHalfLifeHours: absorption } = parameters;
  const offsets = [
    ...DECAY_SAMPLES.map((count) => count * Math.min(own, absorption ?? own) * HOUR_MS),
    ...(absorption ? SLOW_SAMPLES.map((count) => count * Math.max(own, absorption) * HOUR_MS) : []),
  ];
  // The instant one millisecond before a dose holds the old value, so the rise is drawn upright
  // and not as a slope from the previous grid point.
  const edges = [-1, 0, kinetics(parameters).peakHours * HOUR_MS];
  const instants = new Set([from, to]);
  const keep = (instant: number) => instant >= from && instant <= to && instants.add(instant);

  // The larger of two steps: at least 1/1500 of the window, otherwise a twelfth of the half-life,
  // at most six hours. For 28 days and a half-life of 5 hours that is 0.448 hours, as 5 / 12 is
  // less.
  const step = Math.max((to - from) / GRID_STEPS, Math.min(own / 12, 6) * HOUR_MS);
  for (let index = 0; from + index * step < to; index += 1) keep(from + index * step);
  for (const { time } of doses) {
    if (isWithin(time, from, to)) for (const edge of edges) keep(time + edge);
    // Also done for doses before the window, because their decay may reach into it. `keep` drops
    // what falls outside.
    for (const offset of offsets) keep(time + offset);
    // Checked after each dose, so an oversized request stops before the set grows much past the
    // limit.
    if (instants.size > MAX_SAMPLES || instants.size * doses.length > MAX_EVALUATIONS) {
      throw new MedicationError('medication.tooManyEvents');
    }
  }
  // A typed array sorts by number. A plain array would sort as text, and the running totals need
  // rising times.
  return Float64Array.from(instants).sort();
}

export function calculateMedicationCurve(
  doses: readonly MedicationDose[],
  from: number,
  to: number,
  parameters: MedicationParameters,
): MedicationPoint[] {
  validateParameters(parameters);
  if (!isPositive(to - from, MAX_WINDOW_HOURS * HOUR_MS) || doses.length > MAX_DOSES) {
    throw new MedicationError('medication.invalidWindow');
  }
  if (
    !doses.every(
      ({ time, amountMg }) => Number.isFinite(time) && isPositive(amountMg, MAX_AMOUNT_MG),
    )
  ) {
    throw new MedicationError('medication.invalidDose');
  }

  // The model is linear, so two running totals equal the sum of `doseValue` over all doses, at one
  // step for each sample instead of one for each sample and dose.
  const { ke, ka, scale, share } = kinetics(parameters);
  // Latest first, so the next dose is at the end and can be popped cheaply. The copy leaves the
  // caller's array as it was.
  const waiting = doses.toSorted((a, b) => b.time - a.time);
  // Starts at the earliest dose when that lies before the window, so that time only moves forward
  // from here.
  let now = Math.min(from, waiting.at(-1)?.time ?? from);
  let inBody = 0;
  let unabsorbed = 0;
  function advanceTo(time: number): void {
    const hours = (time - now) / HOUR_MS;
    // Has to come before the next line, as it needs the unabsorbed amount from the start of the
    // step. What was in the body decays, and what is absorbed meanwhile is added.
    inBody = inBody * Math.exp(-ke * hours) + unabsorbed * share(hours);
    unabsorbed *= Math.exp(-(ka ?? 0) * hours);
    now = time;
  }
  return Array.from(sampleInstants(doses, from, to, parameters), (time) => {
    // Takes in each dose that is due up to and including this sample, so the sample at the time of
    // a dose already shows it. Doses after the last sample stay in `waiting`.
    for (let dose = waiting.at(-1); dose && dose.time <= time; dose = waiting.at(-1)) {
      advanceTo(dose.time);
      if (ka === null) inBody += dose.amountMg;
      else unabsorbed += dose.amountMg;
      waiting.pop();
    }
    advanceTo(time);
    return { time, value: Math.max(0, inBody * scale) };
  });
}

const MG_PER_UNIT = new Map([
  ['mcg', 0.001],
  ['mg', 1],
  ['g', 1000],
]);

/** Null where it would be a guess: capsules, IU and millilitres need a strength. */
export function amountInMg(
  amount: number | null | undefined,
  unit: string | null | undefined,
  strengthMgPerUnit?: number,
): number | null {
  // A given strength goes before the unit: 2 capsules of 300 make 600 mg. Only an undefined
  // strength lets the unit decide.
  const factor = strengthMgPerUnit ?? MG_PER_UNIT.get(parseUnitInput(unit ?? ''));
  return isFiniteNumber(amount) && amount > 0 && isFiniteNumber(factor) && factor > 0
    ? amount * factor
    : null;
}

/** Both ends are included. */
export function simulationDoses(
  from: number,
  to: number,
  amountMg: number,
  intervalHours: number,
): MedicationDose[] {
  // A span of zero is allowed and gives a single dose.
  const isValid =
    isWithin(to - from, 0, MAX_WINDOW_HOURS * HOUR_MS) &&
    isPositive(amountMg, MAX_AMOUNT_MG) &&
    isWithin(intervalHours, 1 / 60, Number.MAX_SAFE_INTEGER);
  if (!isValid) throw new MedicationError('medication.invalidDose');
  const interval = intervalHours * HOUR_MS;
  // The one added is the dose at `from`: 72 hours at an interval of 24 make four doses. The count
  // is checked before the list is built.
  const length = Math.floor((to - from) / interval) + 1;
  if (length > MAX_DOSES) throw new MedicationError('medication.tooManyEvents');
  return Array.from({ length }, (_, index) => ({ time: from + index * interval, amountMg }));
}
