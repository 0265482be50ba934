/*
 * Shows the risks of a client in one card whose count is the number of risks. With at least one
 * risk the expanded list is drawn; with none, the "no risks" text is handed to the alerts
 * component as its children.
 */
import type { ClientAnalytics } from '@shared/analytics/client-analytics';
import { useTranslation } from 'react-i18next';
import { Card } from '@/components/ui/card';
import { ClientAlerts } from '../client-alerts';
import { Muted } from '../parts';
import { RiskList } from '../risk-list';

export function RisksTab({ analytics }: { analytics: ClientAnalytics }) {
  const { risks } = analytics;
  const { t } = useTranslation();
  return (
    <Card
      title={t('analytics.clientPage.risksTab.indicators')}
      icon="alert-triangle"
      count={risks.length}
    >
      {risks.length > 0 ? (
        <RiskList risks={risks} form="expanded" />
      ) : (
        <ClientAlerts analytics={analytics}>
          <Muted>{t('analytics.clientPage.risksTab.noRisks')}</Muted>
        </ClientAlerts>
      )}
    </Card>
  );
}
