import type { AnalyticsPreset } from '@shared/analytics/analytics-jobs';
import { useState } from 'react';
import { useAnalyticsJob, useSubmitAnalyticsJob } from './use-analytics-jobs';

/**
 * Runs one preset at a time for a client. Only the job's id is kept here: its values stay in the
 * query cache, where a withdrawn consent reaches them.
 */
export function usePresetRun(clientId: string) {
  const [current, setCurrent] = useState<{ preset: AnalyticsPreset; jobId?: string } | null>(null);
  const submit = useSubmitAnalyticsJob();
  const job = useAnalyticsJob(current?.jobId, clientId);

  function run(preset: AnalyticsPreset, forceRecompute?: true): void {
    setCurrent({ preset });
    submit.mutate(
      {
        clientId,
        jobType: preset.type,
        config: preset.config,
        presetId: preset.id,
        forceRecompute,
      },
      {
        onSuccess: (response) => setCurrent({ preset, jobId: response.job.id }),
        onError: () => setCurrent(null),
      },
    );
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
