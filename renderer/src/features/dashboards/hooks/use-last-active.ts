import type { ClientSummary } from '@shared/analytics/portfolio-metrics';
import { useTranslation } from 'react-i18next';
import { useUnknownDays } from '@/hooks/use-unknown-days';
import { formatDate, NO_VALUE } from '@/lib/format';

/** Names the date after weeks in which nobody could look for a later workout. */
export function useLastActive(): (client: ClientSummary) => string {
  const { t } = useTranslation();
  const isUpToDate = useUnknownDays(null).length === 0;
  return ({ daysSinceActive: count, lastActive }) => {
    if (count === null) return NO_VALUE;
    return isUpToDate ? t('analytics.portfolio.daysAgo', { count }) : formatDate(lastActive);
  };
}
