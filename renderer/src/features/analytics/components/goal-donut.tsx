/*
 * Draws the goals of a client as a ring of completed, on track, at risk and other goals, with the
 * completion rate in the middle. The counts come from two summaries that can overlap, so they are
 * cut to size first.
 */
import type { GoalAnalytics } from '@shared/analytics/client-analytics';
import { useTranslation } from 'react-i18next';
import { DonutChart } from '@/components/charts';
import { goalCompletion } from '../lib/figures';

export function GoalDonut({ goals, compact = false }: { goals: GoalAnalytics; compact?: boolean }) {
  const { t } = useTranslation();
  const { completed, inProgress } = goals.summary;
  const { goalsAtRisk, goalsOnTrack } = goals.progress;
  // Goals at risk are among those in progress, and no goal may count twice.
  const others = Math.max(0, inProgress - goalsAtRisk);
  // Capped so that the parts add up: with 5 in progress, 2 at risk and 4 on track, others is 3, on
  // track becomes 3 and the rest is 0. With 1 on track the rest would be 2.
  const onTrack = Math.min(goalsOnTrack, others);
  return (
    <DonutChart
      className="justify-center"
      size={compact ? 120 : 140}
      thickness={compact ? 24 : 28}
      centerLabel={goalCompletion(goals.summary)}
      centerSub={t('analytics.clientPage.goals.completeSub')}
      segments={[
        {
          label: t('analytics.clientPage.completed'),
          value: completed,
          color: 'var(--color-success-ink)',
        },
        {
          label: t('analytics.clientPage.onTrack'),
          value: onTrack,
          color: 'var(--color-info-ink)',
        },
        {
          label: t('analytics.clientPage.atRisk'),
          value: goalsAtRisk,
          color: 'var(--color-warning-ink)',
        },
        {
          // Such as a race, which has no value between start and target.
          label: t('analytics.clientPage.goals.others'),
          value: others - onTrack,
          color: 'var(--color-foreground-subtle)',
        },
      ]}
    />
  );
}
