/*
 * Turns a client's rows into the finished figures in two steps. `outlineWithData` reads the rows
 * and computes the sections that need neither measurements nor diary, and a portfolio stops there.
 * `computeClientBundle` goes on to read those two, replaces the short nutrition part and adds
 * progress, streaks and achievements. The rows of the first step are handed to the second, so
 * nothing is read twice for it.
 */
import type { ClientAnalytics } from '@shared/analytics/client-analytics';
import { joinName } from '@shared/people/display-name';
import type { JobReads } from '../job-reads';
import { findAchievements } from './achievements';
import { BUNDLE_DAYS, fetchClientData, readDiary } from './client-data';
import { computeCommunicationAnalytics } from './communication-section';
import { fetchRiverezuData, type Subject } from './consistency-rows';
import { ConsistencySampler } from './consistency-sampler';
import { computeContractAnalytics } from './contract-section';
import { calculateEngagementMetrics } from './engagement-section';
import { computeGoalAnalytics } from './goal-section';
import {
  activeNutritionPlanCount,
  computeNutritionAnalytics,
  computeSupplementAnalytics,
  currentWorkoutPlanCount,
} from './plan-sections';
import { measurementSharing, readProgressEntries } from './progress-entries';
import { computeProgressAnalytics } from './progress-section';
import { assessClientRisks } from './risks';
import { calculateStreaks } from './streaks';
import { isoInstant, startOfLastDays } from './time-spans';
import { computeWorkoutAnalytics } from './workout-section';

/**
 * The percentages are fixed marks (10, 40 and 70), not measured progress. The final 100 comes from
 * the caller.
 */
export type ProgressListener = (progress: {
  readonly stage: string;
  readonly percent: number;
}) => void;

/**
 * Uses `||` so that blank names fall through as missing ones do: a full name of spaces is trimmed
 * to nothing and the joined first and last names are tried next, then the email.
 */
const nameOf = ({ profile }: Subject): string =>
  profile?.full_name?.trim() ||
  joinName(profile?.first_name, profile?.last_name) ||
  (profile?.email ?? '');

/** What a portfolio needs: the figures that can do without the many measurements and diary entries. */
export interface ClientOutline
  extends Omit<ClientAnalytics, 'progress' | 'nutrition' | 'streaks' | 'achievements'> {
  readonly nutrition: Pick<ClientAnalytics['nutrition'], 'activePlans'>;
}

/**
 * The order matters: the wide rows come first because `fetchClientData` cuts its own from them.
 */
async function outlineWithData(reads: JobReads, subject: Subject, onProgress: ProgressListener) {
  onProgress({ stage: 'loading', percent: 10 });
  const wide = await fetchRiverezuData(reads, subject);
  onProgress({ stage: 'loading', percent: 40 });
  const data = await fetchClientData(reads, wide);
  const { sharesAny, withholdsAny } = await measurementSharing(reads, subject);

  onProgress({ stage: 'computing', percent: 70 });
  // Each takes a turn of its own: with a busy client it lasts some milliseconds.
  const sampler = await reads.run(() => new ConsistencySampler(wide));
  const engagement = await reads.run(() => calculateEngagementMetrics(data, sampler));
  return reads.run(() => {
    // The first risk sets `riskLevel` below, so the list has to arrive with the most severe in
    // front. An empty list gives `low`.
    const risks = assessClientRisks(data, sampler);
    const activePlanCount = currentWorkoutPlanCount(data);
    const outline: ClientOutline = {
      clientId: subject.clientId,
      clientName: nameOf(subject),
      ...(subject.profile?.email && { clientEmail: subject.profile.email }),
      // A watch whose data nobody may see isn't silent.
      lastHealthSyncAt: (sharesAny && subject.profile?.last_health_sync_at) || null,
      hasWorkoutPlan: activePlanCount > 0,
      activePlanCount,
      lastUpdated: isoInstant(subject.now),
      engagement,
      workout: computeWorkoutAnalytics(data),
      nutrition: { activePlans: activeNutritionPlanCount(data) },
      supplements: computeSupplementAnalytics(data, sampler),
      goals: computeGoalAnalytics(data),
      communication: computeCommunicationAnalytics(data),
      contract: computeContractAnalytics(data.contracts, data.calendarDay),
      risks,
      riskLevel: risks[0]?.severity ?? 'low',
    };
    // `withholdsAny` goes along because an empty list of measurements alone can't tell whether
    // there are none or they may not be seen.
    return { outline, data, withholdsAny };
  });
}

export async function computeClientOutline(reads: JobReads, subject: Subject) {
  const { outline } = await outlineWithData(reads, subject, () => {});
  return outline;
}

/** Reads a client's rows and computes every section from them. */
export async function computeClientBundle(
  reads: JobReads,
  subject: Subject,
  onProgress: ProgressListener,
): Promise<ClientAnalytics> {
  const { outline, data, withholdsAny } = await outlineWithData(reads, subject, onProgress);
  // Whole days, since some metrics are added up by the day.
  const since = startOfLastDays(BUNDLE_DAYS, subject);
  const progressEntries = await readProgressEntries(reads, subject.clientId, since);
  // True only if nothing at all can be read: no entries with some withheld is withheld, but three
  // entries with others withheld are computed as usual.
  const isWithheld = progressEntries.length === 0 && withholdsAny;
  const nutritionEntries = await readDiary(reads, subject);
  // The later keys override the outline's, so the full nutrition section replaces the one with
  // just `activePlans`. When measurements are withheld their streak is dropped, as it would
  // otherwise look like a client who stopped tracking.
  const sections = {
    ...outline,
    nutrition: computeNutritionAnalytics({ ...data, nutritionEntries }),
    progress: computeProgressAnalytics(progressEntries, { ...subject, isWithheld }),
    streaks: calculateStreaks({ ...data, progressEntries, nutritionEntries }).filter(
      ({ type }) => !isWithheld || type !== 'progress-tracking',
    ),
  };
  // Comes last because it reads the finished workout, progress and streak sections.
  return { ...sections, achievements: findAchievements(data, sections) };
}
