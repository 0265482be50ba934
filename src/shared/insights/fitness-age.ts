/** The fitness age: the age at which a reference population has the client's VO2max. */
import { isOneOf } from '../core/guards';
import { languageOf } from '../text/language';

/** The most trustworthy first. */
export const FITNESS_AGE_SOURCE_ORDER = ['lab', 'cooper', 'manual', 'watch'] as const;

export const FITNESS_AGE_SOURCES = {
  lab: { nameDe: 'Labortest', nameEn: 'a laboratory test' },
  cooper: { nameDe: 'Cooper-Test', nameEn: 'a Cooper test' },
  manual: { nameDe: 'manueller Eingabe', nameEn: 'a manual entry' },
  watch: { nameDe: 'Schätzung der Uhr', nameEn: 'a watch estimate' },
} as const satisfies Record<(typeof FITNESS_AGE_SOURCE_ORDER)[number], object>;

/** An unknown source keeps its key: another source's name would misstate how it was measured. */
export function fitnessAgeSourceName(key: string, language: string): string {
  if (!isOneOf(FITNESS_AGE_SOURCE_ORDER, key)) return key;
  return FITNESS_AGE_SOURCES[key][languageOf(language) === 'de' ? 'nameDe' : 'nameEn'];
}

export const FITNESS_AGE_PRIMARY_REFERENCE = {
  citation: 'Loe et al., HUNT3 Fitness Study',
  year: 2013,
  /** ISO 3166. */
  country: 'NO',
  n: 3816,
  url: 'https://doi.org/10.1371/journal.pone.0064319',
} as const;

export const FITNESS_AGE_COMPARISON_REFERENCE = {
  citation: 'Kaminsky et al., FRIEND registry',
  year: 2015,
  country: 'US',
  n: 7783,
  url: 'https://doi.org/10.1016/j.mayocp.2015.07.026',
} as const;

export interface FitnessAgePayload {
  readonly available: boolean;
  /** Why there is no figure; empty when there is one. */
  readonly reason: string;
  readonly fitness_age: number;
  /** The span of ages that the reading is compatible with. */
  readonly age_lo: number;
  readonly age_hi: number;
  readonly chronological_age: number;
  readonly source: string;
  readonly measured_on: string;
  /** `low` or `high` when the reading is at an end of the reference table. */
  readonly edge: string;
  readonly edge_low_label_age: number;
  readonly edge_high_label_age: number;
  readonly comparison_age: number;
  /** Null without a second reading. */
  readonly trend_years: number | null;
  readonly min_age_years: number;
  readonly withheld: boolean;
  readonly missing_consent: readonly string[];
}
