import { event, request } from '../member';

/** Analytics jobs on the server, and their presets. */
export const analyticsJobMembers = {
  listAnalyticsJobs: request<[], readonly unknown[]>('analytics:list-jobs'),
  getAnalyticsJob: request<[jobId: string], unknown>('analytics:get-job'),
  submitAnalyticsJob: request<
    [clientId: string, type: string, config: unknown, options?: unknown],
    unknown
  >('analytics:submit-job'),
  cancelAnalyticsJob: request<[jobId: string]>('analytics:cancel-job'),
  onAnalyticsJobUpdated: event<{ readonly operation: string; readonly timestamp: number }>(
    'analytics:job:updated',
  ),

  listAnalyticsPresets: request<[], readonly unknown[]>('analytics:presets'),
  createAnalyticsPreset: request<[input: unknown], unknown>('analytics:presets:create'),
  updateAnalyticsPreset: request<[presetId: string, input: unknown], unknown>(
    'analytics:presets:update',
  ),
  deleteAnalyticsPreset: request<[presetId: string]>('analytics:presets:delete'),
};
