import { useTranslation } from 'react-i18next';
import { useHealthConsent } from '@/features/metrics/hooks/use-health-consent';
import { consentVerdict, emptyStateKeyFor } from '@/features/metrics/lib/health-consent-state';

/** Why there are no measurements: none were taken, or the client keeps them back. */
export function NoMetrics({ clientId }: { clientId: string }) {
  const { t } = useTranslation();
  const verdict = consentVerdict(useHealthConsent(clientId).state, 'body');
  return t(emptyStateKeyFor(verdict, 'clients.cockpit.noMetrics'));
}
