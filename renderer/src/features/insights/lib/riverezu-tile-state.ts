/*
 * Chooses what a score tile shows: a sentence in place of the figure for two known reasons,
 * otherwise the score with a chip that compares it with the previous one. The reason is read
 * first, so a score sent along with either code isn't shown.
 */
import { PILLAR_REASON_NEEDS_DAYS, PILLAR_REASON_NO_DATA } from '@shared/analytics/kennzahlen';
import type { InsightsRiverezuPayload } from '@shared/analytics/riverezu';
import type { PillarTileState } from '@/features/metrics/lib/pillar-tile-state';
import type { Translate } from './translate';

type Scores = Pick<InsightsRiverezuPayload, 'score' | 'previousScore' | 'reason' | 'minWindowDays'>;

/** Both scores arrive rounded as they are printed, so the chip claims no move that doesn't show. */
function againstPrevious({ score, previousScore }: Scores, t: Translate): string {
  // Compared with null and not by truthiness, so a score of 0 still takes part in the comparison.
  if (score === null || previousScore === null) return t('riverezu.noPrevious');
  if (score === previousScore) return t('pillar.vsPrevious.same');
  return t(`pillar.vsPrevious.${score > previousScore ? 'above' : 'below'}`);
}

export function riverezuTileState(pack: Scores, t: Translate): PillarTileState {
  if (pack.reason === PILLAR_REASON_NEEDS_DAYS)
    return { kind: 'counter', text: t('riverezu.needsDays', { count: pack.minWindowDays }) };
  if (pack.reason === PILLAR_REASON_NO_DATA) return { kind: 'counter', text: t('riverezu.noData') };
  return { kind: 'value', score: pack.score, bandChip: againstPrevious(pack, t) };
}
