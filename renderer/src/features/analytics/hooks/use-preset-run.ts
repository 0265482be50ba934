import type { AnalyticsPreset } from '@shared/analytics/analytics-jobs';
import type { Dispatch, SetStateAction } from 'react';
import { useAnalyticsJob, useSubmitAnalyticsJob } from './use-analytics-jobs';

/**
 * Only the job's id is kept here: its values stay in the query cache, where a withdrawn consent
 * reaches them.
 */
export interface PresetRun {
  readonly preset: AnalyticsPreset;
  readonly jobId?: string;
}

/** Runs one preset at a time for a client. The caller holds the state. */
export function usePresetRun(
  clientId: string,
  current: PresetRun | null,
  setCurrent: Dispatch<SetStateAction<PresetRun | null>>,
) {
  const submit = useSubmitAnalyticsJob();
  const job = useAnalyticsJob(current?.jobId, clientId);

  function run(preset: AnalyticsPreset, forceRecompute?: true): void {
    const started: PresetRun = { preset };
    const replace = (next: PresetRun | null) => setCurrent((now) => (now === started ? next : now));
    setCurrent(started);
    // Not as callbacks of `mutate`, which are dropped when the connection is lost meanwhile.
    submit
      .mutateAsync({
        clientId,
        jobType: preset.type,
        config: preset.config,
        presetId: preset.id,
        forceRecompute,
      })
      .then(({ job }) => replace({ preset, jobId: job.id }))
      .catch(() => replace(null));
  }

  return {
    activePresetId: current?.preset.id ?? null,
    submitting: submit.isPending,
    job,
    run,
    retry: () => current && run(current.preset, true),
    forget: (presetId: string) => setCurrent((now) => (now?.preset.id === presetId ? null : now)),
  };
}
