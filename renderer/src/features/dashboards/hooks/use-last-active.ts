import { CLIENT_ANALYTICS_DAYS } from '@shared/analytics/client-analytics';
import type { ClientSummary } from '@shared/analytics/portfolio-metrics';
import { joinFacts } from '@shared/text/join-facts';
import { useTranslation } from 'react-i18next';
import { useAreAnalyticsCurrent } from '@/hooks/use-unknown-days';
import { formatDate, NO_VALUE } from '@/lib/format';

type Activity = Pick<ClientSummary, 'activePlans' | 'daysSinceActive' | 'lastActive'>;

/**
 * Names the date after weeks in which nobody could look for a later workout. Without a plan, what a
 * client trains doesn't count for the score beside it.
 */
export function useLastActive(): (client: Activity) => string {
  const { t } = useTranslation();
  const isUpToDate = useAreAnalyticsCurrent();
  return ({ activePlans, daysSinceActive: count, lastActive }) => {
    if (!isUpToDate) return formatDate(lastActive, NO_VALUE);
    const daysAgo = count !== null && t('analytics.portfolio.daysAgo', { count });
    return activePlans.workout
      ? daysAgo || t('analytics.portfolio.notLately', { days: CLIENT_ANALYTICS_DAYS })
      : joinFacts(daysAgo, t('analytics.portfolio.noTraining'));
  };
}
