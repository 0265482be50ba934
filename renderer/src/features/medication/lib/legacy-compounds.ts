/**
 * The compound table from before the reference catalogue. No screen shows it, and none should: its
 * half-lives are unchecked approximations, and a default dose of 1 is a placeholder, not advice.
 */

import { DAY_MS } from '@shared/days/civil-day';
import { calculateMedicationCurve, type MedicationPoint } from './dose-model';

/**
 * The order of this list becomes the order of the keys in `getCompoundsByCategory`, because a Map
 * keeps the order of insertion. The type below is derived from it, so a new category is added here
 * alone and a misspelt one in the table fails to compile.
 */
export const COMPOUND_CATEGORIES = [
  'Testosterone',
  'Nandrolone',
  'Boldenone',
  'Trenbolone',
  'Masteron',
  'Primobolan',
  'Oral',
  'AI',
  'SERM',
  'Peptide',
  'Thyroid',
  'Other',
] as const;

export type CompoundCategory = (typeof COMPOUND_CATEGORIES)[number];

/**
 * One row of the table. The half-life is in days here, whereas the dose model takes hours, so
 * `SteroidCalculator` converts it.
 */
export interface SteroidCompound {
  readonly name: string;
  /** In days. */
  readonly halfLife: number;
  /**
   * No factor is applied for it: an amount in mcg or IU goes into the model as the bare number.
   */
  readonly unit: 'mg' | 'mcg' | 'IU';
  readonly defaultDose: number;
  readonly category: CompoundCategory;
}

/**
 * The unit comes last and falls back to mg, so a row states it just where it differs. The dose of
 * 1 is set here for all rows, in whichever unit the row has.
 */
const compound = (
  category: CompoundCategory,
  name: string,
  halfLife: number,
  unit: SteroidCompound['unit'] = 'mg',
): SteroidCompound => ({ name, halfLife, unit, defaultDose: 1, category });

/**
 * Within a category the rows keep this order in `getCompoundsByCategory`. The test for the
 * references runs through the whole table, so a new row is checked for its halving as well.
 */
export const STEROID_COMPOUNDS: readonly SteroidCompound[] = [
  compound('Testosterone', 'Testosterone Propionate', 0.8),
  compound('Testosterone', 'Testosterone Enanthate', 4.5),
  compound('Testosterone', 'Testosterone Cypionate', 8),
  compound('Testosterone', 'Testosterone Undecanoate (Castor Oil)', 34),
  compound('Testosterone', 'Testosterone Suspension', 1),
  compound('Testosterone', 'Testosterone Phenylpropionate', 1.5),
  compound('Testosterone', 'Testosterone Decanoate', 7),
  compound('Nandrolone', 'Nandrolone Decanoate (Deca)', 7),
  compound('Nandrolone', 'Nandrolone Phenylpropionate (NPP)', 2.7),
  compound('Boldenone', 'Boldenone Undecylenate (EQ)', 14),
  compound('Trenbolone', 'Trenbolone Acetate', 1),
  compound('Trenbolone', 'Trenbolone Enanthate', 7),
  compound('Trenbolone', 'Trenbolone Hexahydrobenzylcarbonate', 8),
  compound('Masteron', 'Drostanolone Propionate (Masteron P)', 2),
  compound('Masteron', 'Drostanolone Enanthate (Masteron E)', 7),
  compound('Primobolan', 'Methenolone Enanthate (Primo)', 10.5),
  compound('Primobolan', 'Methenolone Acetate (Primo Oral)', 0.25),
  compound('Oral', 'Methandrostenolone (Dianabol)', 0.2),
  compound('Oral', 'Oxymetholone (Anadrol)', 0.35),
  compound('Oral', 'Oxandrolone (Anavar)', 0.4),
  compound('Oral', 'Stanozolol (Winstrol)', 0.375),
  compound('Oral', 'Chlorodehydromethyltestosterone (Turinabol)', 0.67),
  compound('AI', 'Anastrozole (Arimidex)', 2.1),
  compound('AI', 'Exemestane (Aromasin)', 1),
  compound('AI', 'Letrozole (Femara)', 3),
  compound('SERM', 'Tamoxifen (Nolvadex)', 7),
  compound('SERM', 'Clomiphene (Clomid)', 5),
  compound('Peptide', 'HCG', 1.4, 'IU'),
  compound('Peptide', 'HGH', 0.15, 'IU'),
  compound('Peptide', 'Semaglutide', 7),
  compound('Peptide', 'Tirzepatide', 5),
  compound('Thyroid', 'Liothyronine (T3)', 1.5, 'mcg'),
  compound('Other', 'Cabergoline', 2.7),
  compound('Other', 'Clenbuterol', 1.5, 'mcg'),
  compound('Other', 'Tadalafil (Cialis)', 0.73),
];

/**
 * Builds a new Map on each call, with one filter pass over the table per category. A category
 * without compounds would still have its key, with an empty list.
 */
export const getCompoundsByCategory = () =>
  new Map(
    COMPOUND_CATEGORIES.map((category) => [
      category,
      STEROID_COMPOUNDS.filter((each) => each.category === category),
    ]),
  );

/** Days count from 0; amounts and levels are in the compound's unit. */
export interface SteroidDose {
  /**
   * May be a fraction, since it is simply multiplied by `DAY_MS`: 0.5 is twelve hours after the
   * start.
   */
  readonly day: number;
  readonly amount: number;
}

export interface SteroidSchedule {
  readonly compound: SteroidCompound;
  readonly doses: readonly SteroidDose[];
}

export interface BloodLevelDataPoint {
  readonly day: number;
  readonly level: number;
}

/**
 * Undoes the `day * DAY_MS` of the calculator, so that doses and levels are counted on the same
 * axis of days.
 */
const toLevel = ({ time, value }: MedicationPoint): BloodLevelDataPoint => ({
  day: time / DAY_MS,
  level: value,
});

/**
 * Adapts the table to the shared dose model, which counts time in milliseconds and half-lives in
 * hours. A half-life of 4.5 days goes in as 108 hours, and the resulting points are turned back
 * into days. Nothing is caught here, so an error of the model reaches the caller.
 */
export const SteroidCalculator = {
  // The curve starts at day 0 and runs for `days`. `amountMg` is the model's field name; for a
  // compound in IU it holds IU, and the level is then read in IU too.
  levels: ({ compound: { halfLife }, doses }: SteroidSchedule, days: number) =>
    calculateMedicationCurve(
      doses.map(({ day, amount }) => ({ time: day * DAY_MS, amountMg: amount })),
      0,
      days * DAY_MS,
      { halfLifeHours: halfLife * 24 },
    ).map(toLevel),
};
