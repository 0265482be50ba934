/*
 * Turns the consistency payload into a tile state and hands it to the shared pillar tile, so that
 * the pillar row and the consistency tab show the same figure.
 */
import { PILLAR_RIVEREZU } from '@shared/analytics/kennzahlen';
import type { InsightsRiverezuPayload } from '@shared/analytics/riverezu';
import { useTranslate } from '../../hooks/use-translate';
import { riverezuTileState } from '../../lib/riverezu-tile-state';
import { PillarTile } from './pillar-tile';

export function RiverezuTile({ pack }: { pack: InsightsRiverezuPayload }) {
  const t = useTranslate();
  return (
    <PillarTile
      pillar={PILLAR_RIVEREZU}
      label={t('tab.riverezu')}
      state={riverezuTileState(pack, t)}
    />
  );
}
