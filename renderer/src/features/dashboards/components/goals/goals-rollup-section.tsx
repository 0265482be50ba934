/*
 * Summarises goal completion in a card: totals over all clients, then a chart of up to five
 * managers or trainers. The outer component picks the staff dimension, which decides the row hook,
 * the breakdown tab and the name of the CSV export. The body reads client rows for the totals and
 * staff rows for the chart, and joins the errors of both reads into one message with one retry.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { BarChart } from '@/components/charts';
import { Button } from '@/components/ui/button';
import { Card } from '@/components/ui/card';
import { EmptyState } from '@/components/ui/empty-state';
import { ErrorState } from '@/components/ui/error-state';
import { KpiRow } from '@/components/ui/kpi-row';
import { KpiTile } from '@/components/ui/kpi-tile';
import { Segments } from '@/components/ui/segments';
import { UIcon } from '@/components/ui/uicon';
import { downloadCsvExport } from '@/features/contracts/lib/download-csv-export';
import { useAction } from '@/hooks/use-action';
import { rankBy, ratePercent } from '@/lib/figures';
import { joinedRead } from '@/lib/query/read-state';
import { openTab } from '@/stores/layout-store';
import { useGoalQueryFilters } from '../../hooks/use-goal-filters';
import { ROLLUP_HOOKS, type UseRollupRows } from '../../hooks/use-rollup-rows';
import { rollupTotals } from '../../lib/goal-rollup';
import { breakdownTab, timelineTab } from '../../lib/goal-tabs';
import { GoalRollupFilters } from './goal-rollup-filters';

type StaffDimension = 'manager' | 'trainer';

export function GoalsRollupSection({ variant = 'owner' }: { variant?: 'owner' | 'manager' }) {
  const { t } = useTranslation();
  // The choice matters for the owner variant only. The manager variant ignores this state and
  // stays on trainers, although the state starts as `manager`.
  const [chosen, setChosen] = useState<StaffDimension>('manager');
  const dimension = variant === 'owner' ? chosen : 'trainer';
  // Needed here for the CSV export alone; the row hooks below are called without arguments.
  const filters = useGoalQueryFilters();
  const exporting = useAction();

  // Breakdown and CSV follow the current dimension, so trainers give `goals-by-trainer`. The
  // timeline opens with an empty selection whatever the dimension is.
  const actions = (
    <>
      <Button variant="ghost" size="sm" onClick={() => openTab(breakdownTab(dimension))}>
        {t('analytics.goalsRollup.viewFullBreakdown')}
      </Button>
      <Button variant="ghost" size="sm" onClick={() => openTab(timelineTab({}, t))}>
        {t('analytics.goalsRollup.timeline')}
      </Button>
      <Button
        variant="ghost"
        size="sm"
        title={t('analytics.goalsRollup.downloadCsv')}
        onClick={() => exporting.run(() => downloadCsvExport(`goals-by-${dimension}`, filters))}
      >
        <UIcon name="download" size={14} />
        CSV
      </Button>
    </>
  );

  // The `key` on `SectionBody` mounts a new body whenever the dimension changes. Its hook arrives
  // as a prop, and swapping hooks inside a living component would mix up the hook state React
  // keeps by call order.
  return (
    <Card title={t('analytics.goalsRollup.goalCompletion')} trailing={actions}>
      <div className="mb-3">
        <GoalRollupFilters>
          {variant === 'owner' && (
            <Segments
              aria-label={t('analytics.goalsRollup.groupBy')}
              value={chosen}
              onChange={setChosen}
              options={[
                { value: 'manager', label: t('analytics.goalsRollup.toggleByManager') },
                { value: 'trainer', label: t('analytics.goalsRollup.toggleByTrainer') },
              ]}
              className="ml-auto"
            />
          )}
        </GoalRollupFilters>
      </div>
      <SectionBody key={dimension} useRows={ROLLUP_HOOKS[dimension]} />
    </Card>
  );
}

/**
 * `useRows` must stay the same function for the life of one instance, which the caller ensures
 * with its `key`.
 */
function SectionBody({ useRows }: { useRows: UseRollupRows }) {
  const { t } = useTranslation(undefined, { keyPrefix: 'analytics.goalsRollup' });
  const staff = useRows();
  // Not every trainer has a manager, nor every client a trainer: only these make the whole.
  const clients = ROLLUP_HOOKS.client();
  const { error, isFetching, refetch } = joinedRead([clients, staff], undefined);
  // Built once and used in two places: alone when there are no client rows to show, or above the
  // figures when earlier rows are still there.
  const failure = error && (
    <ErrorState
      variant="compact"
      error={error}
      onRetry={refetch}
      retryDisabled={isFetching}
      className="mb-3"
    />
  );
  // This has to come before the check for an empty list. `!clients.rows?.length` holds for missing
  // and for empty rows, so a failed read shows its error and not the claim that no goals match.
  if (failure && !clients.rows?.length) return failure;
  // Only a loaded, empty list counts as empty. Rows that are still undefined pass on to the tiles,
  // which are then dimmed through `aria-busy`.
  if (clients.rows?.length === 0)
    return (
      <EmptyState
        icon="goal"
        title={t('emptySectionTitle')}
        description={t('emptyNoGoalsMatchDesc')}
      />
    );

  // `rate` is a fraction, so the success tone starts at 0.5, that is at 50 %. A single goal at
  // risk already turns its tile to the warning tone.
  const { total, rate, atRisk, periodCompleted } = rollupTotals(clients.rows ?? []);
  // Staff rows that are missing or empty leave `best` empty, which drops the heading and chart but
  // keeps the totals. The chart wants whole percentages: a `completion_rate` of 0.666 becomes 67.
  const best = rankBy(staff.rows ?? [], (row) => row.completion_rate).slice(0, 5);
  return (
    <>
      {failure}
      <div aria-busy={!clients.rows} className="aria-busy:opacity-50">
        <KpiRow>
          <KpiTile icon="goal" label={t('kpiTotalGoals')} value={total} />
          <KpiTile
            icon="check-circle"
            label={t('kpiCompletionRate')}
            value={ratePercent(rate)}
            tone={rate >= 0.5 ? 'success' : 'default'}
          />
          <KpiTile
            icon="alert-triangle"
            label={t('kpiAtRisk')}
            value={atRisk}
            tone={atRisk > 0 ? 'warning' : 'default'}
          />
          <KpiTile icon="trophy" label={t('kpiCompletedInPeriod')} value={periodCompleted} />
        </KpiRow>
      </div>
      {best.length > 0 && (
        <>
          <h4 className="mt-3 mb-1 text-2xs text-foreground-subtle">{t('top5ByCompletionRate')}</h4>
          <BarChart
            direction="horizontal"
            unit="%"
            barSize={8}
            color="var(--color-foreground-muted)"
            items={best.map((row) => ({
              label: row.name,
              value: Math.round(row.completion_rate * 100),
            }))}
          />
        </>
      )}
    </>
  );
}
