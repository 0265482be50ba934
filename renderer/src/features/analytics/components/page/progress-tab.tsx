/*
 * Renders the progress figures of one client: four summary tiles, a breakdown by category and
 * lists of trends. When the summary is withheld, a consent notice replaces all of it. The trends
 * arrive already sorted into improvements, declines and stagnant metrics, and the same list
 * component draws each group, taking its icon and sign from a shared table.
 */
import type { ClientAnalytics, ProgressMetricTrend } from '@shared/analytics/client-analytics';
import { useTranslation } from 'react-i18next';
import { Card, Mini } from '@/components/ui/card';
import { useMetricLabel } from '@/hooks/use-metric-label';
import { enumLabel } from '@/lib/enum-label';
import { shortDays } from '@/lib/figures';
import { formatNumber } from '@/lib/format';
import { progressTrendLabel } from '@/lib/labels/metric-label';
import { sizeOfChange, trackingStreakDays } from '../../lib/figures';
import { Columns, FigureRow, Muted, Tiles } from '../parts';
import { ProgressCategories } from '../progress-categories';

/**
 * A cap for each list, not for the tab: of nine improvements the first six are shown, in the order
 * in which they arrive.
 */
const MAX_TRENDS = 6;

/**
 * Each key doubles as the last part of the translation key for the card title, so renaming one
 * means renaming its text too. The pair holds the icon and the sign put before the change;
 * stagnant metrics get an empty sign because they have no direction to show.
 */
const LISTS = {
  biggestImprovements: ['trending-up', '+'],
  concerningDeclines: ['trending-down', '−'],
  stagnantMetrics: ['minus', ''],
} as const;

/**
 * A change has no sign of its own: the list that it is in shows its direction. Whether that is good
 * depends on the metric.
 */
function TrendList({
  list,
  trends,
}: {
  list: keyof typeof LISTS;
  trends: readonly ProgressMetricTrend[];
}) {
  const { t } = useTranslation();
  const metricLabel = useMetricLabel();
  const [icon, sign] = LISTS[list];
  return (
    <Card title={t(`analytics.clientPage.progress.${list}`)} icon={icon}>
      {trends.length === 0 && <Muted>{t('analytics.clientPage.progress.none')}</Muted>}
      {trends.slice(0, MAX_TRENDS).map((trend) => (
        <FigureRow
          key={trend.metricKey}
          label={`${progressTrendLabel(trend, metricLabel)} (${enumLabel(t, 'progressCategory', trend.category)})`}
        >
          {`${sign}${sizeOfChange(trend)}`}
        </FigureRow>
      ))}
    </Card>
  );
}

export function ProgressTab({ progress, streaks }: Pick<ClientAnalytics, 'progress' | 'streaks'>) {
  const { t } = useTranslation();
  const { summary, categories, highlights } = progress;
  // Must come before the tiles, or withheld data would be shown as ordinary figures.
  if (summary.isWithheld) return <Muted>{t('health.consent.noneSharedBody')}</Muted>;
  // The first two lists are drawn even when empty and then say that there is nothing; the stagnant
  // list is left out when it has no entries.
  return (
    <>
      <Tiles>
        <Mini
          label={t('analytics.clientPage.progress.metricsTracked')}
          value={summary.metricsTracked}
        />
        <Mini
          label={t('analytics.clientPage.progress.totalEntries')}
          value={summary.totalEntries}
        />
        <Mini
          label={t('analytics.clientPage.progress.currentStreak')}
          value={shortDays(trackingStreakDays(streaks))}
        />
        <Mini
          label={t('analytics.clientPage.avgPerWeek')}
          value={formatNumber(summary.avgEntriesPerWeek, 1)}
        />
      </Tiles>
      <Muted>{t('analytics.clientPage.progress.withoutServerKept')}</Muted>
      <Card title={t('analytics.clientPage.progress.byCategory')} icon="chart-bar">
        <ProgressCategories categories={categories} />
      </Card>
      <Columns>
        <TrendList list="biggestImprovements" trends={highlights.biggestImprovements} />
        <TrendList list="concerningDeclines" trends={highlights.concerningDeclines} />
        {highlights.stagnant.length > 0 && (
          <TrendList list="stagnantMetrics" trends={highlights.stagnant} />
        )}
      </Columns>
    </>
  );
}
