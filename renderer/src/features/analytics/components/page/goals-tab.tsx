/*
 * Shows the goal figures of a client from the top down: totals, a ring by status, then cards for
 * milestones, progress and categories. The numbers arrive ready in one object, and this code only
 * formats them and decides which cards appear and which tiles warn. The completion rate comes from
 * the same helper as the centre of the ring, so the two agree.
 */
import type { GoalAnalytics } from '@shared/analytics/client-analytics';
import { useTranslation } from 'react-i18next';
import { Card, Mini } from '@/components/ui/card';
import { formatNumber, formatPercent } from '@/lib/format';
import { goalCategoryLabel } from '@/lib/goal-category';
import { goalCompletion } from '../../lib/figures';
import { GoalDonut } from '../goal-donut';
import { Columns, FigureRow, Tiles } from '../parts';

export function GoalsTab({ goals }: { goals: GoalAnalytics }) {
  // The prefix is put before each key passed to this t, so "completed" is looked up under the
  // client page. The language is needed as well, because the category label is chosen by it.
  const { t, i18n } = useTranslation(undefined, { keyPrefix: 'analytics.clientPage' });
  const { summary, milestones, progress, timing, categories } = goals;
  // The ring is left out when there are no goals, and the category card when there are no
  // categories; the other cards stay and show their zeros. Overdue milestones and goals at risk
  // warn from the first one on. The velocity is formatted to one decimal before it goes into its
  // translated text, so the translation only adds the words around it.
  return (
    <>
      <Tiles>
        <Mini label={t('goals.totalGoals')} value={summary.totalGoals} />
        <Mini label={t('goals.inProgress')} value={summary.inProgress} />
        <Mini label={t('completed')} value={summary.completed} />
        <Mini label={t('completionRate')} value={goalCompletion(summary)} />
      </Tiles>
      {summary.totalGoals > 0 && (
        <Card title={t('goals.goalStatus')} icon="chart-pie">
          <GoalDonut goals={goals} />
        </Card>
      )}
      <Columns>
        <Card title={t('goals.milestones')} icon="flag">
          <Tiles>
            <Mini label={t('goals.total')} value={milestones.total} />
            <Mini label={t('completed')} value={milestones.completed} />
            <Mini label={t('goals.upcoming')} value={milestones.upcoming} />
            <Mini
              label={t('goals.overdue')}
              value={milestones.overdue}
              warn={milestones.overdue > 0}
            />
          </Tiles>
        </Card>
        <Card title={t('goals.progress')} icon="chart-line">
          <Tiles>
            <Mini label={t('onTrack')} value={progress.goalsOnTrack} />
            <Mini
              label={t('atRisk')}
              value={progress.goalsAtRisk}
              warn={progress.goalsAtRisk > 0}
            />
            <Mini
              label={t('goals.avgProgress')}
              value={formatPercent(progress.avgProgressPercent)}
            />
            <Mini
              label={t('goals.velocity')}
              value={t('goals.velocityValue', {
                value: formatNumber(timing.avgProgressVelocity, 1),
              })}
            />
          </Tiles>
        </Card>
        {categories.length > 0 && (
          <Card title={t('goals.byCategory')} icon="tag">
            {categories.map(({ category, count, completed, avgProgress }) => (
              <FigureRow key={category} label={goalCategoryLabel(category, i18n.language)}>
                <span className="text-foreground-muted">
                  {t('goals.doneCount', { completed, total: count })}
                </span>
                <span className="w-10 text-right">{formatPercent(avgProgress)}</span>
              </FigureRow>
            ))}
          </Card>
        )}
      </Columns>
    </>
  );
}
