import { alertsNaming } from '@shared/analytics/client-alerts';
import type { ClientAnalytics } from '@shared/analytics/client-analytics';
import { type ReactNode, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, UIcon } from '@/components/ui';
import { enumLabel } from '@/lib/enum-label';

interface ClientAlertsProps {
  analytics: ClientAnalytics;
  /** An all-clear, which nobody must read about a client at risk, or whom a dashboard names. */
  children: ReactNode;
}

/** The alerts with which the dashboards name the client. */
export function ClientAlerts({ analytics, children }: ClientAlertsProps) {
  const { t } = useTranslation();
  const alerts = useMemo(() => alertsNaming(analytics), [analytics]);
  if (alerts.length === 0) return analytics.risks.length === 0 && children;
  return (
    <span className="flex flex-wrap gap-2">
      {alerts.map((type) => (
        <Badge key={type} variant="warning" size="md">
          <UIcon name="alert-triangle" size={14} />
          {enumLabel(t, 'alertType', type)}
        </Badge>
      ))}
    </span>
  );
}
