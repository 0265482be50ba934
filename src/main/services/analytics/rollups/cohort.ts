/*
 * Groups contracts by the month they started in and reports how many of each month are still
 * active. It counts contracts, not clients, so somebody with two contracts appears twice.
 */
import type { PortfolioRollupResult } from '@shared/analytics/portfolio-rollup';
import { groupBy } from '@shared/core/group-by';
import { percentOf } from '@shared/core/numbers';
import { localDay } from '@shared/days/client-day';
import type { RollupScope } from './rollup-scope';

function monthOf(startedAt: string | null | undefined): string {
  const day = localDay(startedAt);
  if (!day) throw new Error('Invalid contract start date');
  return day.slice(0, 'YYYY-MM'.length);
}

/** Contracts by the month in which they started, however long ago. */
export function cohort({ contracts }: RollupScope): PortfolioRollupResult<'cohort'> {
  // Contracts without a start are dropped here, so monthOf throws only for a start date that can't
  // be read as a day.
  const begun = contracts.filter(({ started_at }) => started_at);
  const cohorts = [...groupBy(begun, ({ started_at }) => monthOf(started_at))].map(
    ([month, members]) => {
      const started = members.length;
      // Both conditions must hold, and whatever fails one counts as churned. Of 4 started with 3
      // active, 1 churned and 75 percent are retained.
      const activeNow = members.filter((c) => c.status === 'active' && !c.ended_at).length;
      const retentionPct = percentOf(activeNow, started) ?? 0;
      return { cohort: month, started, activeNow, churned: started - activeNow, retentionPct };
    },
  );
  return { kind: 'cohort', cohorts: cohorts.sort((a, b) => a.cohort.localeCompare(b.cohort)) };
}
