/*
 * Serves the pages' requests for one client's figures: the full analytics, a short extract, the
 * pillars, survey metrics and goal progress, and the clearing of their caches. Each entry pairs an
 * argument check with a call to `analyticsService`, and `run` gets only what the check returned.
 * Reads fail through `readFailure`, which reports an overtaken query as a cancellation, while
 * clearing uses the plain `unlabelled` failure. Only the full computation sends progress events,
 * and they go to the page that asked.
 */
import type { ClientHighlights } from '@shared/analytics/client-analytics';
import { isText } from '@shared/core/guards';
import { z } from 'zod';
import { analyticsService } from '../../analytics/analytics-service';
import { clearAllAnalyticsCaches } from '../../analytics/clear-caches';
import { BUNDLE_DAYS } from '../../analytics/client/client-data';
import { sendEvent } from '../../broadcast';
import { metricDailyMirrorService } from '../../metrics/daily-mirror-service';
import { BaseIpcHandler } from '../base-ipc-handler';
import { refuse, unlabelled } from '../failure';
import type { RequestTable } from '../request-table';
import { readFailure } from './read-failure';

/**
 * An empty string counts as a missing id.
 */
const isId = (value: unknown): value is string => isText(value) && value !== '';

/**
 * Strict, so a misspelt option is refused instead of being silently ignored.
 */
const readOptions = z.strictObject({
  liveRead: z.boolean().optional(),
  skipCache: z.boolean().optional(),
  companyId: z.string().optional(),
});

/** A range that isn't a number means the default one. */
function clientAndRange([clientId, companyId, days]: readonly unknown[]): [
  string,
  string,
  number?,
] {
  // `refuse` does not return, which is what narrows both values to strings for the return below.
  if (!isId(clientId) || !isId(companyId)) {
    refuse({ success: false, error: 'clientId and companyId are required strings' });
  }
  // A range of 7 stays 7, while '7' or null becomes undefined and leaves the choice to the
  // service.
  return [clientId, companyId, typeof days === 'number' ? days : undefined];
}

/**
 * A companyId that is no usable id is dropped, not refused, because the pillars can be asked for
 * without one. The flag is checked before the client, so ['', null, 'true'] is refused for
 * `summaryOnly` and not for the empty id.
 */
function pillarArgs([clientId, companyId, summaryOnly]: readonly unknown[]): [
  string,
  string?,
  boolean?,
] {
  if (summaryOnly !== undefined && typeof summaryOnly !== 'boolean') {
    refuse({ success: false, error: 'summaryOnly must be a boolean' });
  }
  if (!isId(clientId)) refuse({ success: false, error: 'clientId is required' });
  return [clientId, isId(companyId) ? companyId : undefined, summaryOnly];
}

async function highlightsOf(clientId: string, companyId: string): Promise<ClientHighlights> {
  // Runs the same computation as the full request, always as a live read, and then copies just the
  // fields of `ClientHighlights`. That keeps the answer small and its numbers equal to those of
  // the full one. A new highlight has to be added to the type and to this copy.
  const { risks, streaks, engagement, workout, goals, progress, communication } =
    await analyticsService.computeClientAnalytics(clientId, { companyId, liveRead: true });
  const { notes, messages } = communication;
  const { score, hasData, isNewAccount } = engagement;
  return {
    risks,
    streaks,
    engagement: { score, hasData, isNewAccount },
    workout: {
      summary: workout.summary,
      patterns: workout.patterns,
      volume: { avgVolumePerSession: workout.volume.avgVolumePerSession },
    },
    goals: { summary: goals.summary, progress: goals.progress },
    progress: { summary: progress.summary },
    communication: { notes, messages },
  };
}

/** The figures of one client, computed from the mirror. */
export class ClientAnalyticsIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    computeClientAnalytics: {
      label: 'Failed to compute client analytics',
      args: z.tuple([z.string().min(1), readOptions.optional()]),
      async run([clientId, options], { page }) {
        // The client's id goes with each progress event, so a page can tell which computation it
        // belongs to.
        const analytics = await analyticsService.computeClientAnalytics(
          clientId,
          options,
          (progress) => sendEvent(page, 'onAnalyticsProgress', { clientId, ...progress }),
        );
        // The mirror has sensor values only for the days that some screen has asked for. Those that
        // arrive now make the page query again.
        if (options?.liveRead)
          metricDailyMirrorService.ensureRecent(clientId, BUNDLE_DAYS).catch(() => {});
        // Returned without waiting for the refill above, which runs for live reads only. Its
        // failure is swallowed on purpose: these figures are already complete, and a rejection
        // would otherwise go unhandled.
        return analytics;
      },
      failure: readFailure('[AnalyticsIpcHandler] Error computing client analytics:'),
    },
    getClientHighlights: {
      label: 'Failed to compute client analytics',
      args: z.tuple([z.string().min(1), z.string().min(1)]),
      run: (args) => highlightsOf(...args),
      failure: readFailure('[AnalyticsIpcHandler] Error computing client analytics:'),
    },
    getClientPillars: {
      label: 'Failed to compute the pillars',
      args: pillarArgs,
      run: (args) => analyticsService.computeClientPillars(...args),
      failure: readFailure('[AnalyticsIpcHandler] Error computing client pillars:'),
    },
    computeSurveyMetrics: {
      label: 'Failed to compute survey metrics',
      args: clientAndRange,
      run: (args) => analyticsService.computeSurveyMetrics(...args),
      failure: readFailure('[AnalyticsIpcHandler] Error computing survey metrics:'),
    },
    computeGoalProgressBridge: {
      label: 'Failed to compute goal progress',
      args: clientAndRange,
      run: (args) => analyticsService.computeBridges(...args),
      failure: readFailure('[AnalyticsIpcHandler] Error computing goal-progress bridge:'),
    },
    clearAnalyticsCache: {
      label: 'Failed to clear the cache',
      run: clearAllAnalyticsCaches,
      failure: unlabelled('[AnalyticsIpcHandler] Error clearing cache:'),
    },
    clearClientAnalyticsCache: {
      label: 'Failed to clear the cache',
      args: z.tuple([z.string()]),
      run: ([clientId]) => analyticsService.clearClientCache(clientId),
      failure: unlabelled('[AnalyticsIpcHandler] Error clearing client cache:'),
    },
  };
}
