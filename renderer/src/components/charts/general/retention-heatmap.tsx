/*
 * Shows a table with one row for each cohort and one column for each month since its start,
 * coloured by the share of clients who stayed. RetentionHeatmap derives the columns from the
 * highest month found in any cohort and looks up each row's cell by month. Rate draws a single
 * cell and decides whether the cohort is large enough for a colour. The settings for small cohorts
 * pass through the table untouched, as rest props.
 */
import { useTranslation } from 'react-i18next';
import { cn } from '@/lib/cn';
import { formatPercent } from '@/lib/format';
import { ChartNotice } from '../drawing/chart-notice';

/**
 * For the first column, which stays in place while the months scroll sideways. It needs a
 * background of its own, or the cells would show through beneath the captions.
 */
const PINNED =
  'sticky left-0 bg-surface-1 pr-3 text-left shadow-[inset_-1px_0_var(--color-hairline)]';

export interface RetentionCell {
  /** 0 is the cohort's first month. */
  readonly monthsSinceStart: number;
  /** From 0 to 1. */
  readonly retentionRate: number;
  readonly clientsRemaining: number;
  readonly clientsTotal: number;
}

export interface RetentionHeatmapProps {
  /** By caption, in the order of the rows. */
  cohorts: Readonly<Record<string, readonly RetentionCell[]>>;
  /** A smaller cohort stays grey: one client leaving says little there. */
  minimumClients?: number;
  smallCohortLabel?: string;
  className?: string;
}

/**
 * Each limit belongs to the step above it: 0.6 gives heat-4 and 0.59 gives heat-3. Everything
 * below 0.2 shares the lowest step.
 */
function retentionColor(rate: number): string {
  if (rate >= 0.8) return 'bg-chart-heat-5';
  if (rate >= 0.6) return 'bg-chart-heat-4';
  if (rate >= 0.4) return 'bg-chart-heat-3';
  return rate >= 0.2 ? 'bg-chart-heat-2' : 'bg-chart-heat-1';
}

/**
 * The limits have to match those of retentionColor, since each text colour is meant for one
 * background. The three lower steps share the normal foreground.
 */
function retentionTextColor(rate: number): string {
  if (rate >= 0.8) return 'text-on-chart-heat-5';
  return rate >= 0.6 ? 'text-on-chart-heat-4' : 'text-foreground';
}

/** Cohorts by the months since their start. */
export function RetentionHeatmap({ cohorts, className, ...small }: RetentionHeatmapProps) {
  const { t } = useTranslation();
  const rows = Object.entries(cohorts);
  if (rows.length === 0) {
    return <ChartNotice className={className}>{t('charts.noCohortData')}</ChartNotice>;
  }
  // By month, not by count: a cohort that lacks a month still shows its last one.
  const lastMonths = rows.flatMap(([, cells]) => cells.map((cell) => cell.monthsSinceStart));
  // Months start at 0, so the count is the highest month plus one: cells for 0 and 3 give M0 to
  // M3. With no cells at all, -1 + 1 leaves no month columns.
  const months = Array.from({ length: Math.max(-1, ...lastMonths) + 1 }, (_, month) => month);

  return (
    <div className={cn('overflow-x-auto', className)}>
      <table className="figures w-full border-separate border-spacing-0 text-center text-2xs">
        <thead className="text-foreground-subtle">
          <tr className="h-7">
            <th scope="col" className={cn(PINNED, 'w-0 font-medium')}>
              {t('charts.cohort')}
            </th>
            {months.map((month) => (
              <th key={month} scope="col" className="min-w-11 font-medium">
                M{month}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {rows.map(([caption, cells]) => (
            <tr key={caption}>
              <th scope="row" className={cn(PINNED, 'whitespace-nowrap font-medium')}>
                {caption}
              </th>
              {months.map((month) => {
                // The cells may come in any order. A month without a cell leaves an empty field,
                // while a rate of 0 is still drawn, and of two cells for one month the first wins.
                const cell = cells.find(({ monthsSinceStart }) => monthsSinceStart === month);
                return (
                  <td key={month} className="h-8 py-px pl-0.5">
                    {cell && <Rate caption={caption} cell={cell} {...small} />}
                  </td>
                );
              })}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  );
}

interface RateProps extends Pick<RetentionHeatmapProps, 'minimumClients' | 'smallCohortLabel'> {
  caption: string;
  cell: RetentionCell;
}

function Rate({ caption, cell, minimumClients = 0, smallCohortLabel }: RateProps) {
  const { monthsSinceStart, retentionRate, clientsRemaining, clientsTotal } = cell;
  // The size at the start decides, not the clients who remain, so a large cohort keeps its colours
  // even when few are left. A cohort of exactly the minimum is coloured, and the default of 0
  // greys none.
  const isSmall = clientsTotal < minimumClients;
  const percent = formatPercent(retentionRate * 100);
  const figures = `${caption} M${monthsSinceStart}: ${percent} (${clientsRemaining}/${clientsTotal})`;
  return (
    <div
      data-mark={isSmall ? 'retention-small' : 'retention'}
      title={isSmall && smallCohortLabel ? `${figures} / ${smallCohortLabel}` : figures}
      className={cn(
        'flex h-7.5 items-center justify-center rounded-inner',
        isSmall ? 'bg-surface-2' : retentionColor(retentionRate),
        isSmall ? 'text-foreground-muted' : retentionTextColor(retentionRate),
      )}
    >
      {percent}
    </div>
  );
}
