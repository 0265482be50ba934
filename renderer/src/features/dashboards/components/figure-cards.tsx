import type { PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import { useTranslation } from 'react-i18next';
import { Card, Mini } from '@/components/ui/card';
import { formatNumber, formatPercent, NO_VALUE } from '@/lib/format';
import { MiniRow } from './report-layout';

interface GoalsCardProps {
  goals: PortfolioMetrics['goals'];
  /** The counts up to which a figure shows no warning. */
  tolerated: { readonly atRisk: number; readonly withoutGoals: number };
}

export function GoalsCard({ goals, tolerated }: GoalsCardProps) {
  const { t } = useTranslation(undefined, { keyPrefix: 'analytics.trainerDashboard' });
  const { totalGoals, completionRate, goalsAtRisk, clientsWithoutGoals } = goals;
  return (
    <Card icon="goal" title={t('goalsTitle')}>
      <MiniRow>
        <Mini label={t('goals.total')} value={totalGoals} />
        <Mini
          label={t('goals.completionRate')}
          value={totalGoals > 0 ? formatPercent(completionRate) : NO_VALUE}
        />
      </MiniRow>
      <MiniRow>
        <Mini label={t('goals.atRisk')} value={goalsAtRisk} warn={goalsAtRisk > tolerated.atRisk} />
        <Mini
          label={t('goals.withoutGoals')}
          value={clientsWithoutGoals}
          warn={clientsWithoutGoals > tolerated.withoutGoals}
        />
      </MiniRow>
    </Card>
  );
}

export function CommunicationCard({ communication }: Pick<PortfolioMetrics, 'communication'>) {
  const { t } = useTranslation(undefined, { keyPrefix: 'analytics.trainerDashboard' });
  // Zero stands for a portfolio in which nothing was answered.
  const hours = communication.avgResponseTime;
  const { clientsNotContacted7d: week, clientsNotContacted14d: fortnight } = communication;
  return (
    <Card icon="message" title={t('communicationTitle')}>
      <MiniRow>
        <Mini
          label={t('comm.avgResponseTime')}
          value={hours > 0 ? `${formatNumber(hours, 1)}h` : NO_VALUE}
        />
        <Mini label={t('comm.notes30d')} value={communication.totalNotesLast30d} />
        <Mini label={t('comm.notContacted7d')} value={week} warn={week > 0} />
        <Mini label={t('comm.notContacted14d')} value={fortnight} warn={fortnight > 2} />
      </MiniRow>
    </Card>
  );
}

export function WorkoutPerformanceCard({ workouts }: PortfolioMetrics['performance']) {
  const { t } = useTranslation(undefined, { keyPrefix: 'analytics.ownerDashboard' });
  return (
    <Card icon="dumbbell" title={t('workoutPerformanceTitle')} note={t('thirtyDays')}>
      <MiniRow>
        <Mini label={t('workout.sessions30d')} value={workouts.totalSessions30d} />
        <Mini
          label={t('workout.adherence')}
          value={workouts.totalSessions > 0 ? formatPercent(workouts.avgAdherenceRate) : NO_VALUE}
        />
        <Mini label={t('workout.prs30d')} value={workouts.totalPRsLast30d} />
      </MiniRow>
    </Card>
  );
}
