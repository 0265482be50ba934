/*
 * Turns a fitness age payload into the words of a tile: either one sentence that explains why
 * there is no figure, or a headline with a line of context and, where there is one, a trend. The
 * two shapes are told apart by the empty key.
 */
import { type FitnessAgePayload, fitnessAgeSourceName } from '@shared/insights/fitness-age';
import { formatAs } from '@shared/text/format-date';
import { signed } from './pack-format';
import type { Translate } from './translate';

export type FitnessAgeTileState =
  | { readonly empty: string }
  | { readonly headline: string; readonly meta: string; readonly trend?: string };

const EMPTY_TEXTS = [
  ['no_birth_date', 'emptyNoBirthDate'],
  ['too_young', 'emptyTooYoung'],
  ['unsupported_sex', 'emptyUnsupportedSex'],
] as const;

function headline(pack: FitnessAgePayload, t: Translate): string {
  if (pack.edge === 'low') return t('fitnessAge.edgeLow', { age: pack.edge_low_label_age });
  if (pack.edge === 'high') return t('fitnessAge.edgeHigh', { age: pack.edge_high_label_age });
  return String(pack.fitness_age);
}

export function fitnessAgeTileState(
  pack: FitnessAgePayload,
  t: Translate,
  language: string,
): FitnessAgeTileState {
  if (!pack.available) {
    // A reason outside the list finds no pair, so the empty array stands in and the default
    // applies: too_young gives emptyTooYoung, an unlisted code gives emptyNoSource.
    const [, text = 'emptyNoSource'] = EMPTY_TEXTS.find(([reason]) => reason === pack.reason) ?? [];
    return { empty: t(`fitnessAge.${text}`, { age: pack.min_age_years }) };
  }
  // A null trend leaves its key out altogether, while a trend of zero is kept and written without
  // a sign.
  return {
    headline: headline(pack, t),
    meta: t('fitnessAge.meta', {
      lo: pack.age_lo,
      hi: pack.age_hi,
      chrono: pack.chronological_age,
      source: fitnessAgeSourceName(pack.source, language),
      date: formatAs('dayShortMonth', language)(pack.measured_on),
    }),
    ...(pack.trend_years !== null && {
      trend: t('fitnessAge.trend', {
        delta: signed(pack.trend_years, 0),
        count: Math.abs(pack.trend_years),
      }),
    }),
  };
}
