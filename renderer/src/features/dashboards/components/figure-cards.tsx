/*
 * Draws three dashboard cards, each from one section of the portfolio metrics. A card hands its
 * section, which may still be undefined, to `CardContent` together with a function that turns the
 * figures into `Mini` tiles. The figures are destructured only inside that function, so the card
 * itself can render its title before they exist. The cards keep no state, and warnings follow from
 * comparing a count with a limit.
 */
import type { PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import { useTranslation } from 'react-i18next';
import { CardContent, MiniRow } from '@/components/report/report-layout';
import { Card, Mini } from '@/components/ui/card';
import { goalCompletion, responseTime } from '@/features/analytics/lib/figures';
import { formatPercent } from '@/lib/format';

/** Its figures are absent while the portfolio is being computed. */
type Figures<Name extends keyof PortfolioMetrics> = PortfolioMetrics[Name] | undefined;

/**
 * The limits come from the caller, so each dashboard can set its own. The comparison is strict:
 * with `atRisk: 3`, three goals at risk show no warning and four do.
 */
interface GoalsCardProps {
  goals: Figures<'goals'>;
  /** The counts up to which a figure shows no warning. */
  tolerated: { readonly atRisk: number; readonly withoutGoals: number };
}

export function GoalsCard({ goals, tolerated }: GoalsCardProps) {
  const { t } = useTranslation(undefined, { keyPrefix: 'analytics.trainerDashboard' });
  return (
    <Card icon="goal" title={t('goalsTitle')}>
      <CardContent data={goals}>
        {({ totalGoals, completionRate, goalsAtRisk, clientsWithoutGoals }) => (
          <>
            <MiniRow>
              <Mini label={t('goals.total')} value={totalGoals} />
              <Mini
                label={t('goals.completionRate')}
                value={goalCompletion({ totalGoals, completionRate })}
              />
            </MiniRow>
            <MiniRow>
              <Mini
                label={t('goals.atRisk')}
                value={goalsAtRisk}
                warn={goalsAtRisk > tolerated.atRisk}
              />
              <Mini
                label={t('goals.withoutGoals')}
                value={clientsWithoutGoals}
                warn={clientsWithoutGoals > tolerated.withoutGoals}
              />
            </MiniRow>
          </>
        )}
      </CardContent>
    </Card>
  );
}

/**
 * The two limits are fixed here, unlike those of the goals card. A single client in `week` is
 * enough to warn, while `fortnight` warns from three on, so 2 stays plain.
 */
export function CommunicationCard({ communication }: { communication: Figures<'communication'> }) {
  const { t } = useTranslation(undefined, { keyPrefix: 'analytics.trainerDashboard' });
  return (
    <Card icon="message" title={t('communicationTitle')}>
      <CardContent data={communication}>
        {({
          avgResponseTime: hours,
          totalNotesLast30d: notes,
          clientsNotContacted7d: week,
          clientsNotContacted14d: fortnight,
        }) => (
          <MiniRow>
            <Mini label={t('comm.avgResponseTime')} value={responseTime(hours)} />
            <Mini label={t('comm.notes30d')} value={notes} />
            <Mini label={t('comm.notContacted7d')} value={week} warn={week > 0} />
            <Mini label={t('comm.notContacted14d')} value={fortnight} warn={fortnight > 2} />
          </MiniRow>
        )}
      </CardContent>
    </Card>
  );
}

/**
 * `performance?.workouts` passes undefined on while the metrics are absent; reading `workouts`
 * directly would throw during that time.
 */
export function WorkoutPerformanceCard({ performance }: { performance: Figures<'performance'> }) {
  const { t } = useTranslation(undefined, { keyPrefix: 'analytics.ownerDashboard' });
  // A second, unprefixed `t` is needed because the first one looks its keys up below
  // `analytics.ownerDashboard`, where this full key would not be found.
  const hint = useTranslation().t('analytics.portfolio.kpi.prs30dHint');
  return (
    <Card icon="dumbbell" title={t('workoutPerformanceTitle')}>
      <CardContent data={performance?.workouts}>
        {({ totalSessions30d, avgAdherenceRate, totalPRsLast30d }) => (
          <MiniRow>
            <Mini label={t('workout.sessions30d')} value={totalSessions30d} />
            <Mini label={t('workout.adherence')} value={formatPercent(avgAdherenceRate)} />
            <Mini label={t('workout.prs30d')} value={totalPRsLast30d} hint={hint} />
          </MiniRow>
        )}
      </CardContent>
    </Card>
  );
}
