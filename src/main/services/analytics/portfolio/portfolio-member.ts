import type { ClientSummary } from '@shared/analytics/portfolio-metrics';
import type { ClientOutline } from '../client/client-bundle';
import { type ContractTerm, type Term, termOf } from './turnover';

/** The little that a portfolio needs of a client's figures, which may be kept for thousands. */
export interface PortfolioMember
  extends Pick<ClientOutline, 'engagement' | 'goals' | 'communication' | 'contract'> {
  readonly summary: ClientSummary;
  readonly totalSessions: number;
  readonly lastHealthSyncAt: string | null;
  /** Of all the client's contracts. */
  readonly terms: readonly Term[];
}

export function toClientSummary(client: ClientOutline): ClientSummary {
  const { workout, goals, contract } = client;
  return {
    id: client.clientId,
    name: client.clientName,
    email: client.clientEmail ?? '',
    engagementScore: client.engagement.score,
    lastActive: workout.summary.lastWorkoutDate ?? null,
    daysSinceActive: workout.summary.daysSinceLastWorkout ?? null,
    activePlans: {
      workout: client.hasWorkoutPlan,
      nutrition: client.nutrition.activePlans > 0,
      supplement: client.supplements.activeSupplements > 0,
    },
    metrics: {
      workoutAdherence: workout.summary.adherenceRate,
      goalsProgress: goals.progress.avgProgressPercent,
      lastContact: client.communication.notes.lastNoteDate ?? null,
    },
    risks: [client.riskLevel],
    ...(contract.daysRemaining !== undefined && { contractDaysRemaining: contract.daysRemaining }),
    quickStats: {
      workouts30d: workout.summary.totalSessions30d,
      prs30d: workout.intensity.recentPRs.length,
      goalsCompleted: goals.summary.completed,
    },
  };
}

export function toPortfolioMember(
  client: ClientOutline,
  lastHealthSyncAt: string | null,
  contracts: readonly ContractTerm[],
): PortfolioMember {
  const { engagement, goals, communication, contract } = client;
  const { totalSessions } = client.workout.summary;
  const summary = toClientSummary(client);
  const terms = contracts.map(termOf);
  return {
    summary,
    engagement,
    goals,
    communication,
    contract,
    totalSessions,
    lastHealthSyncAt,
    terms,
  };
}
