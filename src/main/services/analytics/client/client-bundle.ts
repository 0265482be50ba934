import type { ClientAnalytics } from '@shared/analytics/client-analytics';
import type { JobReads } from '../job-reads';
import { findAchievements } from './achievements';
import { fetchClientData } from './client-data';
import { computeCommunicationAnalytics } from './communication-section';
import { fetchRiverezuData, type Subject } from './consistency-rows';
import { ConsistencySampler } from './consistency-sampler';
import { computeContractAnalytics } from './contract-section';
import { calculateEngagementMetrics } from './engagement-section';
import { computeGoalAnalytics } from './goal-section';
import {
  computeNutritionAnalytics,
  computeSupplementAnalytics,
  currentWorkoutPlanCount,
} from './plan-sections';
import { computeProgressAnalytics } from './progress-section';
import { assessClientRisks } from './risks';
import { calculateStreaks } from './streaks';
import { isoInstant } from './time-spans';
import { computeWorkoutAnalytics } from './workout-section';

export type ProgressListener = (progress: {
  readonly stage: string;
  readonly percent: number;
}) => void;

const nameOf = ({ profile }: Subject): string =>
  profile?.full_name?.trim() ||
  [profile?.first_name, profile?.last_name].filter(Boolean).join(' ') ||
  (profile?.email ?? '');

/** Reads a client's rows and computes every section from them. */
export async function computeClientBundle(
  reads: JobReads,
  subject: Subject,
  onProgress: ProgressListener,
): Promise<ClientAnalytics> {
  onProgress({ stage: 'loading', percent: 10 });
  const wide = await fetchRiverezuData(reads, subject);
  onProgress({ stage: 'loading', percent: 40 });
  const data = await fetchClientData(reads, wide);

  onProgress({ stage: 'computing', percent: 70 });
  await reads.checkpoint();
  const sampler = new ConsistencySampler(wide);
  const engagement = calculateEngagementMetrics(data, sampler);
  await reads.checkpoint();
  const sections = {
    workout: computeWorkoutAnalytics(data),
    progress: computeProgressAnalytics(data.progressEntries, data.now),
    streaks: calculateStreaks(data),
  };
  const risks = assessClientRisks(data, sampler);
  const activePlanCount = currentWorkoutPlanCount(data);
  return {
    clientId: subject.clientId,
    clientName: nameOf(subject),
    ...(subject.profile?.email && { clientEmail: subject.profile.email }),
    hasWorkoutPlan: activePlanCount > 0,
    activePlanCount,
    lastUpdated: isoInstant(subject.now),
    engagement,
    ...sections,
    nutrition: computeNutritionAnalytics(data),
    supplements: computeSupplementAnalytics(data, sampler),
    goals: computeGoalAnalytics(data),
    communication: computeCommunicationAnalytics(data),
    contract: computeContractAnalytics(data.contracts[0], data.today),
    risks,
    riskLevel: risks[0]?.severity ?? 'low',
    achievements: findAchievements(data, sections),
  };
}
