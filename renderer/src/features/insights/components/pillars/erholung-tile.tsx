/*
 * Turns the recovery payload into the state of a pillar tile, with a badge when the score was
 * formed without HRV. Withheld data takes precedence over the score and shows the consent texts
 * instead.
 */
import { KENNZAHLEN, PILLAR_ERHOLUNG } from '@shared/analytics/kennzahlen';
import type { InsightsErholungPayload } from '@shared/insights/recovery';
import { Badge } from '@/components/ui';
import { useTranslate } from '../../hooks/use-translate';
import {
  erholungPlacement,
  erholungScoreBand,
  erholungTileState,
  erholungWithoutHrv,
} from '../../lib/erholung';
import { consentTexts } from '../../lib/translate';
import { PillarTile } from './pillar-tile';

function ErholungBasisNote() {
  const t = useTranslate();
  // The hint takes its day counts from the shared metric constants, so the text follows the
  // definition when those change.
  const { basis_window_days: days, basis_min_days: min } = KENNZAHLEN.erholung.constants;
  return (
    <span title={t('erholung.withoutHrvHint', { days, min })}>
      <Badge variant="muted">{t('erholung.withoutHrv')}</Badge>
    </span>
  );
}

export function ErholungTile({ pack }: { pack: InsightsErholungPayload }) {
  const t = useTranslate();
  // The band is worked out first because the placement needs it. `today` can be missing, and day
  // and score are then passed as null.
  const band = erholungScoreBand(pack.series, pack.today?.day ?? null);
  const placement = erholungPlacement(pack.today?.score ?? null, band);
  return (
    <PillarTile
      pillar={PILLAR_ERHOLUNG}
      label={t('tab.erholung')}
      state={
        pack.withheld
          ? { kind: 'withheld', ...consentTexts(t, pack.missing_consent) }
          : erholungTileState(pack, band, placement, t)
      }
      info={erholungWithoutHrv(pack) && <ErholungBasisNote />}
    />
  );
}
