import {
  type CohortBucket,
  FUNNEL_STAGES,
  type FunnelStages,
} from '@shared/analytics/company-jobs';
import { engagementScoreBands } from '@shared/analytics/portfolio-metrics';
import { ratePercent } from '@/lib/figures';

/** Below this, one client who leaves says little: such a cohort is shown but never graded. */
export const MIN_COHORT_CLIENTS = 5;

export const isSmallCohort = (clients: number): boolean => clients < MIN_COHORT_CLIENTS;

export function retentionInk({
  totalClients,
  retentionRate,
}: Pick<CohortBucket, 'totalClients' | 'retentionRate'>): string {
  if (isSmallCohort(totalClients)) return 'text-foreground-muted';
  if (retentionRate >= 0.7) return 'text-success-ink';
  return retentionRate >= 0.4 ? 'text-warning-ink' : 'text-danger-ink';
}

export function dropInk(rate: number): string {
  if (rate >= 0.5) return 'text-danger-ink';
  return rate >= 0.25 ? 'text-warning-ink' : 'text-success-ink';
}

export function completionTone(percent: number) {
  if (percent >= 80) return 'success';
  return percent >= 50 ? 'warning' : 'danger';
}

/** Each stage's bar in pixels, and the share of it that reached the next stage. */
export function funnelColumns(stages: FunnelStages) {
  const counts = FUNNEL_STAGES.map(({ field }) => stages[field]);
  const largest = Math.max(1, ...counts);
  return FUNNEL_STAGES.map(({ key, field }, index) => {
    const [count, next] = [stages[field], counts[index + 1]];
    const height = count === 0 ? 0 : Math.max(8, (count / largest) * 120);
    const step = next === undefined ? '' : ratePercent(count > 0 ? next / count : null);
    return { key, count, height, step };
  });
}

/** How many scores fall into each engagement band, the highest band first. */
export function scoreDistribution(scores: readonly number[]) {
  const bands = scores.map(bandIndexOf);
  return engagementScoreBands().map((band, index) => ({
    band,
    count: bands.filter((each) => each === index).length,
  }));
}

export const bandIndexOf = (score: number): number =>
  engagementScoreBands().findIndex(({ from }) => Math.max(0, score) >= from);
