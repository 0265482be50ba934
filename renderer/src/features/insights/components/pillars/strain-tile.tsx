/*
 * Shows the daily strain in the shared pillar tile, using the wearable part of the recovery
 * payload. Without a payload it shows a neutral text saying that strain wasn't loaded, and the
 * explanation popover is passed along in either case.
 */
import { PILLAR_BELASTUNG } from '@shared/analytics/kennzahlen';
import type { InsightsErholungPayload } from '@shared/insights/recovery';
import { useTranslation } from 'react-i18next';
import { wearablePillar } from '@/features/metrics/lib/wearable-pillar';
import { useTranslate } from '../../hooks/use-translate';
import { consentTexts } from '../../lib/translate';
import { BelastungWhyPopover } from './belastung-why-popover';
import { PillarTile } from './pillar-tile';

/** The daily strain, or why there is none. Without a payload the watch is not to blame. */
export function StrainTile({
  label,
  erholung,
}: {
  label: string;
  erholung: InsightsErholungPayload | undefined;
}) {
  const t = useTranslate();
  const { language } = useTranslation().i18n;
  // The empty list only keeps this call valid without a payload. Its texts go unused then, because
  // they are read solely by the wearable branch below.
  const { title, description } = consentTexts(t, erholung?.missing_consent ?? []);
  const texts = { withheldTitle: title, withheldDescription: description };
  return (
    <PillarTile
      pillar={PILLAR_BELASTUNG}
      label={label}
      state={
        erholung
          ? wearablePillar(erholung.wearable, language, texts)
          : { kind: 'counter', text: t('belastung.strainNotLoaded') }
      }
      info={<BelastungWhyPopover />}
    />
  );
}
