/*
 * Turns behaviour comparisons into one card per target, each with diverging bars and a list of
 * sentences. The outer component works out which targets exist and whether consent hides them,
 * then hands the pairs of a single target to `Findings`. That one draws bars for pairs with enough
 * days and lists the rest with what they still lack.
 */
import type { BehaviourPair, InsightsBehaviourPayload } from '@shared/insights/behaviour';
import { useId } from 'react';
import { DivergingBars } from '@/components/charts';
import { useTranslate } from '../hooks/use-translate';
import {
  behaviourSentence,
  formatDifference,
  missingBasis,
  variableName,
} from '../lib/behaviour-texts';
import { codeName, consentTexts } from '../lib/translate';
import { Caption, Card, CardGrid, ConsentNotice } from './insights-chrome';

/** One card for each target: their units differ, so their bars can't share a ruler. */
export function InsightsBehaviourDomain({ pack }: { pack: InsightsBehaviourPayload }) {
  const t = useTranslate();
  const { targets, pairs } = pack;
  // Targets come first in their own order, followed by those that appear in pairs alone; the Set
  // drops repeats. A pair therefore gets a card even when `targets` is empty.
  const keys = new Set([...targets.map(({ key }) => key), ...pairs.map((pair) => pair.target_key)]);
  if (keys.size === 0) {
    // Missing consent explains an empty pack better than the text saying that nothing was
    // recorded, so it is checked first.
    if (pack.missing_consent.length > 0)
      return <ConsentNotice {...consentTexts(t, pack.missing_consent)} />;
    return <Caption>{t('behaviour.empty')}</Caption>;
  }
  return (
    <CardGrid>
      {[...keys].map((key) => {
        // May be undefined for a key that came from a pair; such a card shows its findings. For a
        // withheld target the notice replaces them, even if pairs were sent.
        const target = targets.find((each) => each.key === key);
        return (
          <Card key={key} title={codeName(t, 'behaviour.target', key)} hint={t('behaviour.hint')}>
            {target?.withheld ? (
              <ConsentNotice {...consentTexts(t, target.missing_consent)} />
            ) : (
              <Findings pairs={pairs.filter((pair) => pair.target_key === key)} />
            )}
          </Card>
        );
      })}
    </CardGrid>
  );
}

function Findings({ pairs }: { pairs: readonly BehaviourPair[] }) {
  const t = useTranslate();
  // Called before the early return, because React needs the same hooks in the same order on each
  // render.
  const idPrefix = useId();
  if (pairs.length === 0) return <Caption>{t('behaviour.empty')}</Caption>;

  // A null difference becomes NaN rather than 0, which would claim that both kinds of day were
  // equal.
  const bars = pairs
    .filter((pair) => pair.sufficient)
    .map((pair) => ({
      id: pair.variable_key,
      label: variableName(pair, t),
      value: pair.difference ?? Number.NaN,
      valueLabel: `${formatDifference(pair.difference, pair.target_unit, t)} · n ${pair.n_with}/${pair.n_without}`,
      isNew: pair.is_new,
    }));
  return (
    <>
      {bars.length > 0 && (
        <DivergingBars
          rows={bars}
          idPrefix={idPrefix}
          newLabel={t('behaviour.new')}
          ariaLabel={t('behaviour.hint')}
        />
      )}
      <ul className="divide-y divide-hairline">
        {pairs.map((pair) => (
          <li key={pair.variable_key} className="py-2">
            <p>{pair.sufficient ? behaviourSentence(pair, t) : variableName(pair, t)}</p>
            <Caption>{pair.sufficient ? pair.pairing_note : missingBasis(pair, t)}</Caption>
          </li>
        ))}
      </ul>
    </>
  );
}
