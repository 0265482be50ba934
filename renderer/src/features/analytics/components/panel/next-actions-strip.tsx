import { alertsNaming } from '@shared/analytics/client-alerts';
import type { ClientAnalytics } from '@shared/analytics/client-analytics';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, UIcon } from '@/components/ui';
import { enumLabel } from '@/lib/enum-label';
import { attentionFactorTitle } from '@/lib/labels/attention-label';
import { deriveNextActions } from '../../lib/next-actions';

const alertsOf = ({ engagement, contract, lastHealthSyncAt }: ClientAnalytics) =>
  alertsNaming(
    {
      engagementScore: engagement.score,
      contractStatus: contract.status,
      contractDaysRemaining: contract.daysRemaining,
      lastHealthSyncAt,
    },
    Date.now(),
  );

/** Where no gap is worth a chip, a dashboard may still name the client. */
export function NextActionsStrip({ analytics }: { analytics: ClientAnalytics }) {
  const { t } = useTranslation();
  const actions = useMemo(() => deriveNextActions(analytics), [analytics]);
  const alerts = useMemo(() => alertsOf(analytics), [analytics]);
  if (actions.length === 0 && alerts.length === 0) {
    return (
      <p className="flex h-6 items-center gap-2 text-success-ink">
        <UIcon name="check-circle" />
        {t('analytics.clientPanel.nextActions.allGood')}
      </p>
    );
  }
  return (
    <div className="flex flex-wrap gap-2">
      {actions.length === 0 &&
        alerts.map((type) => (
          <Badge key={type} variant="warning" size="md">
            <UIcon name="alert-triangle" size={14} />
            {enumLabel(t, 'alertType', type)}
          </Badge>
        ))}
      {actions.map((action) => (
        <Badge key={action.priority} variant={action.tone} size="md">
          <UIcon name={action.icon} size={14} />
          {'risk' in action
            ? attentionFactorTitle(t, action.risk.type, action.risk.title)
            : t(`analytics.clientPanel.nextActions.${action.text}`, { count: action.count })}
        </Badge>
      ))}
    </div>
  );
}
