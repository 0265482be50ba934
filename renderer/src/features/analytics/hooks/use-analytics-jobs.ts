/*
 * Reads and changes analytics jobs and their presets. The queries of jobs are refreshed by an
 * event from the bridge, and a single job is also polled while it is active. That job is tied to
 * the account and client it was opened for: replies are checked before they reach the cache, and
 * unwanted ones cancel the fetch and leave the earlier data alone. The mutations invalidate the
 * list of jobs or of presets.
 */
import type {
  AnalyticsJobConfig,
  AnalyticsJobOptions,
  AnalyticsJobType,
  CreateAnalyticsPresetInput,
  UpdateAnalyticsPresetInput,
} from '@shared/analytics/analytics-jobs';
import { isActiveJob } from '@shared/analytics/job-status';
import { useEffect, useMemo } from 'react';
import { currentActorScope, useActorScope } from '@/hooks/use-actor-scope';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc, unwrap } from '@/lib/ipc';
import { type QueryKey, queryKeys } from '@/lib/query/keys';
import type { Id } from '@/lib/query/keys/key';
import { refreshReads } from '@/lib/query/refresh-reads';
import { CancelledError, useQuery, useQueryClient } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';

const keys = queryKeys.analytics;
const JOBS = keys.jobs();
const POLL_MS = 5000;

/** The event names no job, so every query of one is refreshed. */
function useRefreshOnJobUpdate(key: QueryKey | null): void {
  const cache = useQueryClient();
  useEffect(() => {
    // The returned function ends the subscription when the key changes or the screen closes.
    // Without a key there is no subscription.
    if (key) return ipc.analytics.onJobUpdated(() => void refreshReads(cache, [key]));
  }, [cache, key]);
}

export function useAnalyticsJobs() {
  useRefreshOnJobUpdate(JOBS);
  return useIpcQuery(JOBS, () => ipc.analytics.listJobs(), { staleTime: 10_000 });
}

/** Follows one job until it is done. A response about anything else is dropped silently. */
export function useAnalyticsJob(jobId: Id, expectedClientId?: Id) {
  const identity = useActorScope();
  const { userId, companyId, role } = useAuthStore();
  // The memo keeps the key the same object between renders; a new array each time would make the
  // effect above subscribe again on every render.
  const queryKey = useMemo(
    () => keys.scopedJob(jobId ?? '', userId, companyId, role, expectedClientId),
    [jobId, userId, companyId, role, expectedClientId],
  );
  const enabled = Boolean(jobId && userId);
  const isCurrent = () => currentActorScope() === identity;
  useRefreshOnJobUpdate(enabled ? queryKey : null);

  return useQuery({
    queryKey,
    // The account is checked before the request, so that none goes out for a former one, and again
    // before `unwrap`, so that a failure meant for the former account does not show up as an
    // error. The last check compares the job itself: a reply with the right id but another client
    // is dropped as well.
    queryFn: async ({ client, signal }) => {
      async function dropUnless(isWanted: boolean): Promise<void> {
        if (isWanted && !signal.aborted) return;
        // An aborted fetch may have a successor under the same key, which must go on.
        if (!signal.aborted) await client.cancelQueries({ queryKey, exact: true });
        // The cancellation puts the query back to its state before the fetch, and throwing ends
        // this function without handing on a job.
        throw new CancelledError({ silent: true });
      }
      await dropUnless(isCurrent());
      const reply = await ipc.analytics.getJob(jobId ?? '');
      await dropUnless(isCurrent());
      const job = unwrap(reply);
      await dropUnless(
        job.id === jobId &&
          (!companyId || job.companyId === companyId) &&
          (!expectedClientId || job.clientId === expectedClientId),
      );
      return job;
    },
    enabled,
    staleTime: POLL_MS,
    // The screens show a failure. The server forgets jobs whose results are still open here.
    meta: { background: true },
    // Polls every 5 seconds while the last known job is active. It stops with the job's end, and
    // also once the account has changed.
    refetchInterval: ({ state }) =>
      state.data && isActiveJob(state.data) && isCurrent() ? POLL_MS : false,
  });
}

interface Submission extends AnalyticsJobOptions {
  readonly clientId: string;
  readonly jobType: AnalyticsJobType;
  readonly config: AnalyticsJobConfig;
}

/**
 * Options that are not set are left out of the request. `forceRecompute: false` is still sent,
 * whereas an empty `presetId` is not.
 */
export const useSubmitAnalyticsJob = () =>
  useIpcMutation(
    ({ clientId, jobType, config, presetId, forceRecompute }: Submission) =>
      ipc.analytics.submitJob(clientId, jobType, config, {
        ...(presetId && { presetId }),
        ...(forceRecompute !== undefined && { forceRecompute }),
      }),
    { invalidate: [JOBS] },
  );

export const useCancelAnalyticsJob = () =>
  useIpcMutation((jobId: string) => ipc.analytics.cancelJob(jobId), { invalidate: [JOBS] });

/** No toast: without a server the offline guard already says why there are none. */
export const useAnalyticsPresets = () =>
  useIpcQuery(keys.presets(), () => ipc.analytics.listPresets(), { meta: { background: true } });

const PRESETS_CHANGED = { invalidate: [keys.presets()] };

/** The form shows a failure itself. */
export const useCreatePreset = () =>
  useIpcMutation((input: CreateAnalyticsPresetInput) => ipc.analytics.createPreset(input), {
    ...PRESETS_CHANGED,
    meta: { silent: true },
  });

export const useUpdatePreset = () =>
  useIpcMutation(
    (change: UpdateAnalyticsPresetInput & { readonly presetId: string }) =>
      ipc.analytics.updatePreset(change.presetId, change),
    PRESETS_CHANGED,
  );

export const useDeletePreset = () =>
  useIpcMutation((presetId: string) => ipc.analytics.deletePreset(presetId), PRESETS_CHANGED);
