/*
 * Stores a client's computed figures as a `client_analytics` snapshot and notes each one in a
 * local run log. `saveAnalyticsSnapshot` first decides whether a run may go out, by the signed-in
 * user, the company, the log and the client's contract. `publish` then maps the figures to
 * columns, creates the snapshot, and adds the log row last because it needs the snapshot's id.
 * That row is what holds back the client's next runs within the throttle window.
 */
import { randomUUID } from 'node:crypto';
import { AnalyticsReadSupersededError } from '@shared/analytics/analytics-read';
import type { ClientAnalytics } from '@shared/analytics/client-analytics';
import { instantMs } from '@shared/days/client-day';
import { logger } from '../../logger';
import { mirrorReader } from '../persistence/reader/mirror-reader';
import { sdkStorage } from '../persistence/sdk-storage';
import { mainSdkService } from '../sdk/main-sdk-service';
import type { Subject } from './client/consistency-rows';

export const THROTTLE_WINDOW_MS = 15 * 60_000;

/** A finished computation, and what it was computed from. */
export interface AnalyticsRun {
  readonly analytics: ClientAnalytics;
  readonly subject: Subject;
  /**
   * When null, the snapshot goes out without the revision, zone and day of its inputs.
   */
  readonly inputRevision: string | null;
  readonly durationMs: number;
  readonly triggeredBy: 'refresh' | 'request';
  /** Throws once the figures no longer hold for the signed-in account. */
  readonly assertCurrent: () => void;
}

/** The members with a leading underscore let a later reader rebuild a summary without the rows. */
function snapshotColumns({ analytics, subject, inputRevision }: AnalyticsRun) {
  // A missing email becomes null, because an undefined value would vanish from the JSON along with
  // its key.
  const { engagement, hasWorkoutPlan, activePlanCount, clientName, clientEmail = null } = analytics;
  // Without a revision this is `false`, and spreading `false` below adds no keys.
  const inputs = inputRevision !== null && {
    inputRevision,
    inputZone: subject.timeZone,
    inputDay: subject.today,
  };
  return {
    engagement_score: engagement.score,
    engagement_trend: engagement.trend,
    engagement_components: engagement.components,
    workout_analytics: analytics.workout,
    nutrition_analytics: analytics.nutrition,
    supplement_analytics: analytics.supplements,
    progress_analytics: analytics.progress,
    goal_analytics: analytics.goals,
    communication_analytics: { ...analytics.communication, _desktopResponseTimeVersion: 2 },
    contract_analytics: {
      ...analytics.contract,
      _desktopPortfolioContext: {
        version: 2,
        ...inputs,
        hasWorkoutPlan,
        activePlanCount,
        clientName,
        clientEmail,
        engagement,
      },
    },
    risk_level: analytics.riskLevel,
    risks: analytics.risks,
    achievements: analytics.achievements,
    streaks: analytics.streaks,
  };
}

function shouldThrottleAnalytics(clientId: string, companyId: string): boolean {
  try {
    const runs = mirrorReader.rows('analytics_run_log', {
      where: { client_id: clientId, company_id: companyId },
    });
    // A run 14 minutes ago (840,000 ms) throttles, one exactly 15 minutes ago no longer does. A
    // row without a readable time counts as 1970 and so holds nothing back.
    return runs.some(
      (run) => Date.now() - (instantMs(run.run_at ?? run.created_at) ?? 0) < THROTTLE_WINDOW_MS,
    );
  } catch (error) {
    logger.error('[AnalyticsService] Error checking throttle:', error);
    // A log that can't be read counts as no recent run, so the snapshot is still attempted.
    return false;
  }
}

const hasActiveContract = (clientId: string, companyId: string): boolean =>
  mirrorReader.first('client_contracts', {
    where: { client_id: clientId, company_id: companyId, status: 'active' },
  }) !== null;

/** Clients whose snapshot is being written; until then the run log can't throttle them. */
const publishing = new Set<string>();

async function publish(run: AnalyticsRun, userId: string, companyId: string): Promise<void> {
  const { clientId } = run.subject;
  // Taken once, so that the snapshot and its log row carry the same time.
  const at = new Date().toISOString();
  const snapshot = await mainSdkService.getOfflineRepo('client_analytics').create(
    {
      ...snapshotColumns(run),
      user_id: clientId,
      company_id: companyId,
      computed_by: userId,
      computed_at: at,
    },
    run.assertCurrent,
  );
  // The account can change while `create` is awaited. The log row would then name a user who is no
  // longer signed in, so it is left out.
  if (mainSdkService.getUserId() !== userId) return;
  // Stored past the repository: the log only paces this machine and is never uploaded.
  sdkStorage.storeRows('analytics_run_log', [
    {
      id: randomUUID(),
      client_id: clientId,
      company_id: companyId,
      analytics_id: snapshot.id,
      run_by: userId,
      run_at: at,
      duration_ms: run.durationMs,
      triggered_by: run.triggeredBy,
      created_at: at,
      updated_at: at,
      deleted_at: null,
    },
  ]);
}

/** Sends a client's figures to the server, at most once in a while. Best effort: it never fails. */
export async function saveAnalyticsSnapshot(run: AnalyticsRun): Promise<void> {
  const { clientId, companyId } = run.subject;
  const userId = mainSdkService.getUserId();
  if (!userId) {
    logger.warn('[AnalyticsService] No authenticated user — skipping analytics snapshot persist');
    return;
  }
  // A run for another company than the current one is dropped, and so is a second run for a client
  // whose first is still being written. Neither is queued for later.
  if (!companyId || companyId !== mainSdkService.getEffectiveTenantId() || publishing.has(clientId))
    return;
  // There is no `await` between the check above and this line, so two calls for one client can't
  // both get through.
  publishing.add(clientId);
  try {
    const isDue = !shouldThrottleAnalytics(clientId, companyId);
    // Clients may store their own figures without a contract; for anyone else's an active one is
    // required.
    if (isDue && (clientId === userId || hasActiveContract(clientId, companyId)))
      await publish(run, userId, companyId);
  } catch (error) {
    // Figures that were overtaken while being saved are an expected outcome, so they aren't logged
    // as an error.
    if (error instanceof AnalyticsReadSupersededError) return;
    logger.error('[AnalyticsService] Error saving analytics snapshot:', error);
  } finally {
    // Runs after a failure too, or the client would stay blocked until the app restarts. The early
    // returns lie before the `try`, so a dropped second run doesn't remove the entry of the first.
    publishing.delete(clientId);
  }
}
