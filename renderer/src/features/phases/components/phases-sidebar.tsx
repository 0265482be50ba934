/*
 * Shows the phase library in the shared plain sidebar, with the translated intent as the
 * description of each entry.
 */
import { useTranslation } from 'react-i18next';
import { PlainLibrarySidebar } from '@/components/library/plain-library-sidebar';
import { enumLabel } from '@/lib/enum-label';
import { PHASE_LIBRARY } from '../lib/phase-library';

export function PhasesSidebar() {
  const { t } = useTranslation();
  return (
    <PlainLibrarySidebar
      library={PHASE_LIBRARY}
      describe={({ intent }) => enumLabel(t, 'phaseIntent', intent)}
    />
  );
}
