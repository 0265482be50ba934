/*
 * Shows how a client's tracked metrics develop: totals in tiles, a breakdown per category, and the
 * metrics that rose or fell the most. When the summary is marked as withheld, a single notice
 * replaces all of it. Otherwise the parts of `progress` are handed down unchanged, and a highlight
 * list with no entries leaves out its group, heading included.
 */
import type { ClientAnalytics } from '@shared/analytics/client-analytics';
import { useTranslation } from 'react-i18next';
import { Mini } from '@/components/ui/card';
import { useMetricLabel } from '@/hooks/use-metric-label';
import { shortDays } from '@/lib/figures';
import { formatNumber } from '@/lib/format';
import { progressTrendLabel } from '@/lib/labels/metric-label';
import { sizeOfChange, trackingStreakDays } from '../../lib/figures';
import { FigureRow, Group, Muted, Stack, Tiles } from '../parts';
import { ProgressCategories } from '../progress-categories';

/**
 * Applies to each list separately, so the two together show at most eight rows.
 */
const MAX_HIGHLIGHTS = 4;

/** Whether a rise is good depends on the metric, so neither list is praised or marked. */
const HIGHLIGHTS = [
  ['biggestImprovements', '+'],
  ['concerningDeclines', '−'],
] as const;

/**
 * The sign in front of a highlight comes from the list that holds the trend, not from the number
 * itself.
 */
export function ProgressSection({
  progress,
  streaks,
}: Pick<ClientAnalytics, 'progress' | 'streaks'>) {
  // `t` is bound to the panel's prefix. Keys outside it, such as 'health.consent.noneSharedBody',
  // have to go through `i18n.t` with their full path.
  const { t, i18n } = useTranslation(undefined, { keyPrefix: 'analytics.clientPanel' });
  const metricLabel = useMetricLabel();
  const { summary, categories, highlights } = progress;
  // Has to stay below the hooks, which must run in the same order on each render, and above the
  // tiles, so that withheld figures aren't presented as counts.
  if (summary.isWithheld) return <Muted>{i18n.t('health.consent.noneSharedBody')}</Muted>;
  return (
    <Stack>
      <Tiles>
        <Mini label={t('progress.metrics')} value={summary.metricsTracked} />
        <Mini label={t('progress.entries')} value={summary.totalEntries} />
        <Mini label={t('progress.streak')} value={shortDays(trackingStreakDays(streaks))} />
        <Mini label={t('shared.avgWeek')} value={formatNumber(summary.avgEntriesPerWeek, 1)} />
      </Tiles>
      <Muted>{i18n.t('analytics.clientPage.progress.withoutServerKept')}</Muted>
      <Group title={t('progress.byCategory')}>
        <ProgressCategories categories={categories} />
      </Group>
      {HIGHLIGHTS.filter(([list]) => highlights[list].length > 0).map(([list, sign]) => (
        <Group key={list} title={i18n.t(`analytics.clientPage.progress.${list}`)}>
          {highlights[list].slice(0, MAX_HIGHLIGHTS).map((trend) => (
            <FigureRow key={trend.metricKey} label={progressTrendLabel(trend, metricLabel)}>
              {`${sign}${sizeOfChange(trend)}`}
            </FigureRow>
          ))}
        </Group>
      ))}
    </Stack>
  );
}
