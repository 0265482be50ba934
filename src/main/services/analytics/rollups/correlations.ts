/*
 * Loads the stored correlation rows of the scope's clients, replaces nulls by defaults, drops the
 * weak ones and returns the rest with the strongest first.
 */
import type { PortfolioRollupResult } from '@shared/analytics/portfolio-rollup';
import { finiteOrNull } from '@shared/core/numbers';
import type { RollupScope } from './rollup-scope';

/**
 * The filter takes the absolute value and includes the bound, so -0.3 stays and 0.29 goes. A
 * missing coefficient has become 0 by then and drops out too.
 */
const DEFAULT_MIN_COEFFICIENT = 0.3;

/** What the server has found, whenever that was. */
export async function correlations({
  request: { minCoefficient = DEFAULT_MIN_COEFFICIENT },
  clientIds,
  read,
}: RollupScope): Promise<PortfolioRollupResult<'correlations'>> {
  const insights = await read.over(clientIds, (user_id, reader) =>
    reader
      .rows('client_correlation_insights', { where: { user_id } })
      .map((row) => ({
        userId: row.user_id ?? '',
        metricAKey: row.metric_a_key ?? '',
        metricBKey: row.metric_b_key ?? '',
        coefficient: finiteOrNull(row.coefficient) ?? 0,
        sampleSize: finiteOrNull(row.sample_size) ?? 0,
        lastComputedAt: row.last_computed_at ?? row.updated_at ?? '',
      }))
      .filter(({ coefficient }) => Math.abs(coefficient) >= minCoefficient),
  );
  // The sign doesn't affect the order: -0.5 comes before 0.4. At equal strength the later date
  // comes first, and a missing one, being an empty string, last.
  insights.sort(
    (a, b) =>
      Math.abs(b.coefficient) - Math.abs(a.coefficient) ||
      b.lastComputedAt.localeCompare(a.lastComputedAt),
  );
  return { kind: 'correlations', insights };
}
