/*
 * Shows the goals of a client in two rows of tiles with a donut between them. The upper row gives
 * the totals and the completion rate, the lower one tells how the goals are going.
 */
import type { GoalAnalytics } from '@shared/analytics/client-analytics';
import { useTranslation } from 'react-i18next';
import { Mini } from '@/components/ui/card';
import { formatNumber } from '@/lib/format';
import { goalCompletion } from '../../lib/figures';
import { GoalDonut } from '../goal-donut';
import { Stack, Tiles } from '../parts';

export function GoalsSection({ goals }: { goals: GoalAnalytics }) {
  const { t } = useTranslation(undefined, { keyPrefix: 'analytics.clientPage' });
  const { summary, progress, milestones, timing } = goals;
  // The donut is left out when there are no goals, as it would have nothing to divide. The tiles
  // stay and show their figures. Goals at risk and overdue milestones are marked as warnings only
  // above zero, so a count of 0 looks neutral.
  return (
    <Stack>
      <Tiles>
        <Mini label={t('goals.total')} value={summary.totalGoals} />
        <Mini label={t('goals.inProgress')} value={summary.inProgress} />
        <Mini label={t('completed')} value={summary.completed} />
        <Mini label={t('completionRate')} value={goalCompletion(summary)} />
      </Tiles>
      {summary.totalGoals > 0 && <GoalDonut goals={goals} compact />}
      <Tiles>
        <Mini label={t('onTrack')} value={progress.goalsOnTrack} />
        <Mini label={t('atRisk')} value={progress.goalsAtRisk} warn={progress.goalsAtRisk > 0} />
        <Mini
          label={t('goals.overdueMilestones')}
          value={milestones.overdue}
          warn={milestones.overdue > 0}
        />
        <Mini
          label={t('goals.velocity')}
          value={t('goals.velocityValue', { value: formatNumber(timing.avgProgressVelocity, 1) })}
        />
      </Tiles>
    </Stack>
  );
}
