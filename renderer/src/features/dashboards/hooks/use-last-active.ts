import { CLIENT_ANALYTICS_DAYS } from '@shared/analytics/client-analytics';
import type { ClientSummary } from '@shared/analytics/portfolio-metrics';
import { useTranslation } from 'react-i18next';
import { useAreAnalyticsCurrent } from '@/hooks/use-unknown-days';
import { formatDate, NO_VALUE } from '@/lib/format';

type Activity = Pick<ClientSummary, 'activePlans' | 'daysSinceActive' | 'lastActive'>;

/** Names the date after weeks in which nobody could look for a later workout. */
export function useLastActive(): (client: Activity) => string {
  const { t } = useTranslation();
  const isUpToDate = useAreAnalyticsCurrent();
  return ({ activePlans, daysSinceActive: count, lastActive }) => {
    if (!isUpToDate) return formatDate(lastActive, NO_VALUE);
    if (count !== null) return t('analytics.portfolio.daysAgo', { count });
    const none = activePlans.workout ? 'notLately' : 'noTraining';
    return t(`analytics.portfolio.${none}`, { days: CLIENT_ANALYTICS_DAYS });
  };
}
