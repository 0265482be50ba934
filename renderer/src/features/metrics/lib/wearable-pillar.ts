/** The server's daily strain as a tile, and the reasons for which a score is missing. */
import { isFiniteNumber, isRecord } from '@shared/core/guards';
import type { WearableBlock, WearableEntry } from '@shared/insights/recovery';
import type { TFunction } from 'i18next';
import { i18n } from '@/i18n';
import { formatNumber } from '@/lib/period-captions';
import type { PillarTileState } from './pillar-tile-state';

/**
 * Upper end of the strain scale. The tile's score runs to 100, so a strain of 10.5 becomes 50.
 */
export const STRAIN_SCALE = 21;

export interface WearablePillarTexts {
  readonly withheldTitle: string;
  readonly withheldDescription: string;
}

/** An older server sends no block, or something else in its place. */
export const wearableObject = (
  value: WearableBlock | null | undefined,
): WearableBlock | undefined => (isRecord(value) ? value : undefined);

/**
 * isDay changes the wording for insufficient coverage alone. An undefined reason, as when the
 * server sent no block, ends in the default sentence about a missing pulse.
 */
export function reasonSentence(reason: WearableEntry['reason'], isDay: boolean, t: TFunction) {
  switch (reason) {
    case 'insufficient_coverage':
      return t(`wearable.reason.${isDay ? 'dayCoverage' : 'workoutCoverage'}`);
    case 'sleep_history':
      return t('wearable.reason.sleepHistory');
    case 'timezone_change':
      return t('wearable.reason.timezoneChange');
    case 'no_training_pulse':
    case 'invalid_zones':
      return t('wearable.reason.zones');
    case 'no_sleep':
    case 'invalid_sleep':
    case 'overlapping_sleep':
    case 'ambiguous_sleep_times':
      return t('wearable.reason.sleep');
    default:
      return t('wearable.reason.noPulse');
  }
}

export function wearablePillar(
  value: WearableBlock | null | undefined,
  language: string,
  texts?: WearablePillarTexts,
): PillarTileState {
  // Any German variant, such as de-AT, gets the German texts, and every other language gets
  // English. The number below is still formatted with the full language tag.
  const t = i18n.getFixedT(language.startsWith('de') ? 'de' : 'en');
  const { withheld, today } = wearableObject(value) ?? {};
  // This comes before the score is looked at, so a withheld block shows no figure even if it
  // carries one.
  if (withheld) {
    return {
      kind: 'withheld',
      title: texts?.withheldTitle ?? t('wearable.withheldTitle'),
      description: texts?.withheldDescription ?? t('wearable.withheldDescription'),
    };
  }
  // A score of 0 is finite and counts as a value; only a missing or non-finite one leads to the
  // reason.
  if (!isFiniteNumber(today?.score)) {
    return { kind: 'counter', text: reasonSentence(today?.reason, true, t) };
  }
  // Marks that don't apply are false or undefined and get filtered out: a provisional, complete
  // day reads "Live · / 21", a finished one just "/ 21".
  const marks = [today.provisional && 'Live', today.partial && t('wearable.partial')];
  return {
    kind: 'value',
    score: (today.score / STRAIN_SCALE) * 100,
    display: formatNumber(today.score, language, 1),
    bandChip: [...marks.filter(Boolean), `/ ${STRAIN_SCALE}`].join(' · '),
  };
}
