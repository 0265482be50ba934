import { type AlertFacts, alertFacts } from '@shared/analytics/client-alerts';
import type { ClientSummary } from '@shared/analytics/portfolio-metrics';
import { sessionCompletion } from '@shared/analytics/session-completion';
import {
  type ContractFields,
  type ContractTerms,
  clientTerms,
  contractTerms,
} from '@shared/contracts/contract-life';
import type { DayTerm } from '@shared/days/day-term';
import type { ClientOutline } from '../client/client-bundle';
import { computeContractAnalytics } from '../client/contract-section';
import { hadBegun } from './turnover';

/** The little that a portfolio needs of a client's figures, since it is kept for thousands. */
export interface PortfolioMember extends AlertFacts {
  readonly summary: ClientSummary;
  readonly isNewAccount: boolean;
  /** Whether a contract has ever begun, also one of which nobody knows when it ended. */
  readonly hasBegun: boolean;
  /** By the first day of the week, oldest first; null without data. */
  readonly weeklyScores: Readonly<Record<string, number | null>>;
  readonly totalSessions: number;
  readonly goals: { readonly total: number; readonly completed: number; readonly atRisk: number };
  readonly notes30d: number;
  /** Null when nobody has ever written to the client. */
  readonly daysSinceContact: number | null;
  /** In hours; 0 when the client was never answered. */
  readonly responseTime: number;
  /** Of the client's contracts, without those that never bind. */
  readonly terms: readonly DayTerm[];
}

/**
 * Those whose score counts: whoever has left keeps the last one for good, and that of a client's first
 * days jumps between nothing and everything.
 */
export const scoredMembers = (members: readonly PortfolioMember[]): PortfolioMember[] =>
  members.filter(
    ({ contractStatus, isNewAccount, summary }) =>
      contractStatus === 'active' && !isNewAccount && summary.hasScore,
  );

export function toClientSummary(client: ClientOutline): ClientSummary {
  const { workout, goals, contract } = client;
  return {
    id: client.clientId,
    name: client.clientName,
    email: client.clientEmail ?? '',
    hasScore: client.engagement.hasData,
    engagementScore: client.engagement.score,
    lastActive: workout.summary.lastWorkoutDate ?? null,
    daysSinceActive: workout.summary.daysSinceLastWorkout ?? null,
    activePlans: {
      workout: client.hasWorkoutPlan,
      nutrition: client.nutrition.activePlans > 0,
      supplement: client.supplements.activeSupplements > 0,
    },
    metrics: {
      workoutAdherence: sessionCompletion(workout).rate,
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

const boundTerms = (terms: ContractTerms): DayTerm[] =>
  [...terms.values()].flatMap((term) => term ?? []);

/** Whoever is only being prepared is no client yet. */
export const hasBegun = (contracts: readonly ContractFields[], today: string): boolean =>
  hadBegun(boundTerms(contractTerms(contracts, today)), today);

/** All as of `today`, the last day that is known: offline, contracts may have been renewed since. */
export function toPortfolioMember(
  client: ClientOutline,
  contracts: readonly ContractFields[],
  today: string,
): PortfolioMember {
  const { engagement, goals } = client;
  const contract = computeContractAnalytics(contracts, today);
  const { notes, messages } = client.communication;
  const contacts = [notes.daysSinceLastNote, messages.daysSinceStaffMessage].flatMap(
    (days) => days ?? [],
  );
  return {
    ...alertFacts({ ...client, contract }),
    summary: toClientSummary({ ...client, contract }),
    isNewAccount: engagement.isNewAccount,
    hasBegun: hasBegun(contracts, today),
    weeklyScores: Object.fromEntries(
      engagement.weeklyScores.map(({ week, score }) => [week, score]),
    ),
    totalSessions: client.workout.summary.totalSessions,
    goals: {
      total: goals.summary.totalGoals,
      completed: goals.summary.completed,
      atRisk: goals.progress.goalsAtRisk,
    },
    notes30d: notes.last30Days,
    daysSinceContact: contacts.length > 0 ? Math.min(...contacts) : null,
    responseTime: messages.avgResponseTime,
    terms: boundTerms(clientTerms(contracts, today)),
  };
}
