/*
 * Shows what a coach should look at next for a client, as a row of badges. The actions are derived
 * from the analytics; if there are none, the all-clear is handed to the alerts component as its
 * children rather than drawn directly, so that it can't contradict an alert.
 */
import type { ClientAnalytics } from '@shared/analytics/client-analytics';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, UIcon } from '@/components/ui';
import { attentionFactorTitle } from '@/lib/labels/attention-label';
import { deriveNextActions } from '../../lib/next-actions';
import { ClientAlerts } from '../client-alerts';

export function NextActionsStrip({ analytics }: { analytics: ClientAnalytics }) {
  const { t } = useTranslation();
  const actions = useMemo(() => deriveNextActions(analytics), [analytics]);
  if (actions.length === 0) {
    return (
      <ClientAlerts analytics={analytics}>
        <p className="flex h-6 items-center gap-2 text-success-ink">
          <UIcon name="check-circle" />
          {t('analytics.clientPanel.nextActions.allGood')}
        </p>
      </ClientAlerts>
    );
  }
  // The priority serves as the React key, so it must be unique among the actions. An action that
  // carries a risk takes its title from the risk type; the others use a text key with a count.
  return (
    <div className="flex flex-wrap gap-2">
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
