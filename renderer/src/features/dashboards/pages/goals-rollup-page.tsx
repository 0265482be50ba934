/*
 * Shows the goals of one dimension as a table, under filters that stay visible whatever becomes of
 * the rows. The tab's params choose the dimension and the parent to narrow by. Opening a row leads
 * one level down in another tab, and the timeline button passes the same params on.
 */
import { isOneOf } from '@shared/core/guards';
import { useTranslation } from 'react-i18next';
import { ReportPage } from '@/components/report/report-layout';
import { Button } from '@/components/ui/button';
import { EmptyState } from '@/components/ui/empty-state';
import { ErrorState } from '@/components/ui/error-state';
import { LoadingState } from '@/components/ui/loading-state';
import { UIcon } from '@/components/ui/uicon';
import type { PageProps } from '@/features/contribution';
import { openTab } from '@/stores/layout-store';
import { GoalRollupFilters } from '../components/goals/goal-rollup-filters';
import { RollupTable } from '../components/goals/rollup-table';
import { ROLLUP_HOOKS, type UseRollupRows } from '../hooks/use-rollup-rows';
import { type GoalDimension, rollupTotals } from '../lib/goal-rollup';
import { drillDownTab, timelineTab } from '../lib/goal-tabs';

/**
 * Word keys below 'analytics.goalsRollup', completed where they are used. Clients have no `rest`,
 * since there is no level below whose goals could be left over.
 */
const TEXTS = {
  manager: {
    heading: 'tabTitleByManager',
    column: 'columnManager',
    empty: 'emptyManagerTitle',
    why: 'emptyNoGoalsMatchDesc',
    rest: 'withoutManager',
  },
  trainer: {
    heading: 'tabTitleByTrainer',
    column: 'columnTrainer',
    empty: 'emptyTrainerTitle',
    why: 'emptyTrainerDesc',
    rest: 'withoutTrainer',
  },
  client: {
    heading: 'tabTitleByClient',
    column: 'columnClient',
    empty: 'emptyClientTitle',
    why: 'emptyClientDesc',
    rest: undefined,
  },
} as const;

export function GoalsRollupPage({ params }: PageProps) {
  const { t } = useTranslation();
  const { dimension = 'manager', managerId, trainerId, parentName } = params;
  // Params are plain strings, so the dimension is checked before it indexes TEXTS or ROLLUP_HOOKS.
  // An unknown one gets a general heading and no table.
  const isKnown = isOneOf(['manager', 'trainer', 'client'], dimension);
  const heading = t(
    `analytics.goalsRollup.${isKnown ? TEXTS[dimension].heading : 'goalCompletion'}`,
  );
  const timeline = (
    <Button variant="secondary" size="sm" onClick={() => openTab(timelineTab(params, t))}>
      <UIcon name="clock" size={14} />
      {t('analytics.goalsRollup.openTimelineForScope')}
    </Button>
  );
  return (
    <ReportPage title={parentName ? `${heading} · ${parentName}` : heading} actions={timeline}>
      <div className="py-3">
        <GoalRollupFilters />
      </div>
      {isKnown && (
        <Breakdown
          key={dimension}
          dimension={dimension}
          useRows={ROLLUP_HOOKS[dimension]}
          parentId={(dimension === 'client' ? trainerId : managerId) || undefined}
        />
      )}
    </ReportPage>
  );
}

interface BreakdownProps {
  dimension: GoalDimension;
  /**
   * A hook passed as a prop has to stay the same for as long as the component is mounted. The key
   * on Breakdown ensures that by mounting it anew for another dimension.
   */
  useRows: UseRollupRows;
  /**
   * A trainer's id for clients, otherwise a manager's. Undefined means everybody.
   */
  parentId: string | undefined;
}

function Breakdown({ dimension, useRows, parentId }: BreakdownProps) {
  const { t } = useTranslation();
  const { rows, error, isFetching, refetch } = useRows(parentId);
  // Called before the early returns, as hooks must be, and without a parent. While these rows are
  // missing the count is 0, so the note waits but the table doesn't.
  const clients = ROLLUP_HOOKS.client().rows;
  const { column, empty, why, rest } = TEXTS[dimension];
  // Comes before the check for rows, or a failed first load would look like one that never ends.
  if (error)
    return (
      <ErrorState variant="compact" error={error} onRetry={refetch} retryDisabled={isFetching} />
    );
  if (!rows) return <LoadingState />;
  if (rows.length === 0)
    return (
      <EmptyState
        icon="goal"
        title={t(`analytics.goalsRollup.${empty}`)}
        description={t(`analytics.goalsRollup.${why}`)}
        className="py-12"
      />
    );
  // Not every trainer has a manager, nor every client a trainer.
  const count = clients && !parentId ? rollupTotals(clients).total - rollupTotals(rows).total : 0;
  // If all clients have 40 goals and the listed trainers 34, the note reports 6. Under a parent
  // the difference would also take in the goals of other teams, so it is left out there.
  return (
    <>
      <RollupTable
        rows={rows}
        nameHeader={t(`analytics.goalsRollup.${column}`)}
        onOpen={(row) => openTab(drillDownTab(dimension, row, t))}
      />
      {rest && count > 0 && (
        <p className="mt-3 text-foreground-muted">
          {t(`analytics.goalsRollup.${rest}`, { count })}
        </p>
      )}
    </>
  );
}
