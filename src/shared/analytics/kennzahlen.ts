/** The catalogue of coaching figures. The server and the clients' apps hold the same constants. */
import { type Language, languageOf } from '../text/language';

/**
 * The three pillar names equal keys of `KENNZAHLEN`, but no type here ties them together, so a
 * renamed key needs the same change here. The fourth entry, `belastung_x_erholung`, has no pillar
 * name.
 */
export const PILLAR_ERHOLUNG = 'erholung';
export const PILLAR_BELASTUNG = 'belastung';
export const PILLAR_RIVEREZU = 'riverezu';

export const PILLAR_REASON_OK = 'ok';
export const PILLAR_REASON_NO_DATA = 'no_data';
export const PILLAR_REASON_NO_BASIS = 'no_basis';
export const PILLAR_REASON_NEEDS_DAYS = 'needs_days';

/**
 * Serves only to check the catalogue. `docStaff` needs a text for each `Language`, so a new
 * language fails to compile until all entries have it.
 */
interface Kennzahl {
  /** The definition as the client reads it. Staff never see this wording. */
  readonly docDe: string;
  /** The same definition, about the client. */
  readonly docStaff: Readonly<Record<Language, string>>;
  /**
   * Any key is accepted here, in camel case or snake case. A misspelt name is therefore not caught
   * in the catalogue itself, only where code reads the constant by its name.
   */
  readonly constants: Readonly<Record<string, number>>;
  /** The days of data that the figure needs. */
  readonly minData: { readonly count: number };
}

/**
 * `as const` keeps the exact keys and numbers in the type, and `satisfies` checks the shape
 * without widening them. Some numbers stand twice: `erholung` has 5 both as `basis_min_days` and
 * as `minData.count`, and changing one leaves the other as it was. The four constants of
 * `riverezu` add up to 85, not 100, so they can't be read as percentages of a whole.
 */
export const KENNZAHLEN = {
  erholung: {
    docDe: 'Vergleicht deine HRV, deinen Ruhepuls und deinen Schlaf mit deinen üblichen Werten.',
    docStaff: {
      en: "Compares HRV, resting pulse and sleep with the person's own usual values.",
      de: 'Vergleicht HRV, Ruhepuls und Schlaf mit den üblichen Werten der Person.',
    },
    constants: { basis_window_days: 14, basis_min_days: 5 },
    minData: { count: 5 },
  },
  belastung: {
    docDe: 'Deine Trainingslast der letzten 7 Tage neben deinem Wochenmittel der letzten 28 Tage.',
    docStaff: {
      en: "The training load of the last 7 days beside the person's own weekly mean of the last 28 days. Load is reported effort times duration; cardio is weighted by heart-rate zones.",
      de: 'Die Trainingslast der letzten 7 Tage neben dem eigenen Wochenmittel der letzten 28 Tage. Last ist Anstrengung mal Dauer; Cardio wird nach Herzfrequenzzonen gewichtet.',
    },
    constants: {
      acuteDays: 7,
      chronicDays: 28,
      minChronicWeeklyAu: 100,
      historyWeeksMin: 1,
      historyWeeksMax: 4,
      weeklyBarWeeks: 12,
      statusStripWeeks: 12,
      band_lower_factor: 0.8,
      band_upper_factor: 1.3,
    },
    minData: { count: 1 },
  },
  belastung_x_erholung: {
    docDe:
      'Stellt deine Belastung und deine Erholung der letzten 28 Tage Tag für Tag nebeneinander.',
    docStaff: {
      en: 'Sets load and recovery of the last 28 days side by side, day by day.',
      de: 'Stellt Belastung und Erholung der letzten 28 Tage Tag für Tag nebeneinander.',
    },
    constants: { scatterDays: 28, recentDays: 7 },
    minData: { count: 14 },
  },
  riverezu: {
    docDe:
      'Zeigt, wie beständig du in den letzten 30 Tagen bei Training, Erfassung, Zielen und Supplementen warst.',
    docStaff: {
      en: 'The weighted mean of training days kept, days with entries by the client, goals reached and doses taken over 30 days. What was not planned does not count.',
      de: 'Das gewichtete Mittel aus eingehaltenen Trainingstagen, Tagen mit eigenen Einträgen, erreichten Zielen und eingenommenen Dosen über 30 Tage. Was nicht geplant war, zählt nicht.',
    },
    constants: { training: 25, erfassung: 20, ziele: 25, supplemente: 15 },
    minData: { count: 3 },
  },
} as const satisfies Record<string, Kennzahl>;

/**
 * Follows the keys of the catalogue, so a new entry is accepted by `kennzahlDocStaff` without
 * further changes.
 */
export type KennzahlId = keyof typeof KENNZAHLEN;

/**
 * `languageOf` turns the locale into one of the keys of `docStaff`. The id must be a key of the
 * catalogue: an unknown one, forced past the types, throws when `docStaff` is read from undefined.
 */
export const kennzahlDocStaff = (id: KennzahlId, locale: string): string =>
  KENNZAHLEN[id].docStaff[languageOf(locale)];
