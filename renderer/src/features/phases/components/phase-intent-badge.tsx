/*
 * Turns an intent into a badge: the colour variant comes from a lookup table and the text from the
 * translated enum label.
 */
import type { PhaseIntent } from '@shared/habits/phase-intents';
import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui';
import { enumLabel } from '@/lib/enum-label';
import { INTENT_BADGE_VARIANT } from '../lib/phase-records';

export function PhaseIntentBadge({ intent }: { intent: PhaseIntent }) {
  const { t } = useTranslation();
  return (
    <Badge variant={INTENT_BADGE_VARIANT[intent]}>{enumLabel(t, 'phaseIntent', intent)}</Badge>
  );
}
