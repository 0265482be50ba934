/*
 * Types the calls that list, read, submit and cancel analytics jobs, and those that keep the
 * presets. Each request ties a tuple of arguments and a result type to one channel name. The
 * update event carries an operation and a timestamp but no job id, so a listener that wants the
 * new state has to request it again.
 */
import type {
  AnalyticsJob,
  AnalyticsJobConfig,
  AnalyticsJobOptions,
  AnalyticsJobType,
  AnalyticsPreset,
  CreateAnalyticsPresetInput,
  SubmitAnalyticsJobResponse,
  UpdateAnalyticsPresetInput,
} from '../../analytics/analytics-jobs';
import { event, request } from '../member';

/**
 * Only jobs have an event here: after a preset is created, updated or deleted, a view has to use
 * the returned preset or list them again.
 */
export const analyticsJobMembers = {
  listAnalyticsJobs: request<[], readonly AnalyticsJob[]>('analytics:list-jobs'),
  getAnalyticsJob: request<[jobId: string], AnalyticsJob>('analytics:get-job'),
  submitAnalyticsJob: request<
    [
      clientId: string,
      type: AnalyticsJobType,
      config: AnalyticsJobConfig,
      options?: AnalyticsJobOptions,
    ],
    SubmitAnalyticsJobResponse
  >('analytics:submit-job'),
  cancelAnalyticsJob: request<[jobId: string]>('analytics:cancel-job'),
  onAnalyticsJobUpdated: event<{ readonly operation: string; readonly timestamp: number }>(
    'analytics:job:updated',
  ),

  listAnalyticsPresets: request<[], readonly AnalyticsPreset[]>('analytics:presets'),
  createAnalyticsPreset: request<[input: CreateAnalyticsPresetInput], AnalyticsPreset>(
    'analytics:presets:create',
  ),
  updateAnalyticsPreset: request<
    [presetId: string, input: UpdateAnalyticsPresetInput],
    AnalyticsPreset
  >('analytics:presets:update'),
  deleteAnalyticsPreset: request<[presetId: string]>('analytics:presets:delete'),
};
