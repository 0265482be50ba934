/*
 * Draws a line per progress category with its number of metrics and, under it, a thin bar split by
 * direction. The categories and their order come from PROGRESS_CATEGORIES, so one without metrics
 * still gets its line.
 */
import { PROGRESS_CATEGORIES, type ProgressAnalytics } from '@shared/analytics/client-analytics';
import { useTranslation } from 'react-i18next';
import { FigureRow } from './parts';

/**
 * The order here is the order of the segments from left to right. The first item of each pair is
 * also the field read from the category's stats.
 */
const SHARES = [
  ['improving', 'bg-info'],
  ['stable', 'bg-foreground-subtle'],
  ['declining', 'bg-purple'],
] as const;

/** Per category, how many of its metrics rise, hold and fall. */
export function ProgressCategories({ categories }: Pick<ProgressAnalytics, 'categories'>) {
  const { t } = useTranslation();
  return PROGRESS_CATEGORIES.map((category) => {
    const stats = categories[category];
    // Empty directions are removed so they don't add a gap to the bar. The counts then serve as
    // flex-grow: 3 improving, 1 stable and 0 declining give two segments of three quarters and one
    // quarter. If none is left, the bar is omitted.
    const shares = SHARES.filter(([trend]) => stats[trend] > 0);
    // The bar itself is only colour, so this sentence serves as both its accessible name and its
    // tooltip.
    const summary = t('analytics.clientPanel.progress.shares', { ...stats });
    return (
      <div key={category} className="mb-1">
        <FigureRow
          label={t(`analytics.clientPanel.progress.category.${category}`)}
          className="text-2xs text-foreground-muted"
        >
          {t('analytics.clientPanel.progress.metricsCount', { count: stats.metricsCount })}
        </FigureRow>
        {shares.length > 0 && (
          <div
            role="img"
            aria-label={summary}
            title={summary}
            className="flex h-1 gap-px overflow-hidden rounded-full"
          >
            {shares.map(([trend, fill]) => (
              <span key={trend} className={fill} style={{ flexGrow: stats[trend] }} />
            ))}
          </div>
        )}
      </div>
    );
  });
}
