/*
 * Submits, reads, lists and cancels analytics jobs on the server, and manages the presets for
 * them. Jobs and presets are parsed with the shared schemas before a caller gets them. Submitting
 * and reading both go through requestJob, which offers the job to a cache of completed ones, and
 * getAnalyticsJob looks there before it asks the server. Listing neither uses nor fills that
 * cache.
 */
import {
  type AnalyticsJob,
  type AnalyticsJobConfig,
  type AnalyticsJobOptions,
  type AnalyticsJobType,
  analyticsJobSchema,
  analyticsPresetSchema,
  type CreateAnalyticsPresetInput,
  jobResponseSchema,
  type UpdateAnalyticsPresetInput,
} from '@shared/analytics/analytics-jobs';
import { serverList } from '@shared/core/lenient';
import { z } from 'zod';
import { registerLocalReadCache } from '../../persistence/query/read-caches';
import { hasValues, sendOnce } from '../../sdk/send-once';
import { sessionPremises } from '../read-scope';
import { apiFetch } from './api-fetch';
import { JobResultCache } from './job-result-cache';

const JOBS = '/api/v1/analytics/jobs';
const PRESETS = '/api/v1/analytics/presets';

const jobList = z.object({ jobs: serverList(analyticsJobSchema) });
/** Pages also ask for it to learn whether the server responds, which any reply shows. */
const presetList = z.object({ presets: serverList(analyticsPresetSchema) }).catch({ presets: [] });

const completedJobs = new JobResultCache();
registerLocalReadCache(completedJobs);

/**
 * The cache compares this value when it is asked for a job, so a change of identity or scope
 * revision makes earlier results unavailable.
 */
const currentViewer = () => sessionPremises.identity() + sessionPremises.scopeRevision();

async function requestJob(send: () => Promise<unknown>) {
  // Has to be taken before the request is sent. If the account changes while the reply is under
  // way, the job is kept under the old viewer and the new one doesn't find it.
  const viewer = currentViewer();
  const response = jobResponseSchema.parse(await send());
  completedJobs.keep(response.job, viewer);
  return response;
}

export const submitAnalyticsJob = (
  clientId: string,
  jobType: AnalyticsJobType,
  config: AnalyticsJobConfig,
  options?: AnalyticsJobOptions,
) =>
  requestJob(() => apiFetch(`POST ${JOBS}`, { body: { clientId, jobType, config, ...options } }));

/**
 * A job that is still running is never kept, so each call asks the server again until it has
 * completed.
 */
export const getAnalyticsJob = async (id: string): Promise<AnalyticsJob> =>
  completedJobs.find(id, currentViewer()) ??
  (await requestJob(() => apiFetch(`GET ${JOBS}/:id`, { params: { id } }))).job;

export const listAnalyticsJobs = async () => jobList.parse(await apiFetch(`GET ${JOBS}`)).jobs;

export async function cancelAnalyticsJob(id: string): Promise<void> {
  // The reply is read as text, so it need not be JSON, and its content is ignored.
  await apiFetch(`DELETE ${JOBS}/:id`, { params: { id }, readResponse: (r) => r.text() });
}

export const listAnalyticsPresets = async () =>
  presetList.parse(await apiFetch(`GET ${PRESETS}`)).presets;

/**
 * The key holds the whole body, so presets that differ in a value are separate requests. The last
 * function looks on the server for a preset that already has these values.
 */
export const createAnalyticsPreset = (body: CreateAnalyticsPresetInput) =>
  sendOnce(
    ['preset', body],
    () => apiFetch(`POST ${PRESETS}`, { body }).then(analyticsPresetSchema.parse),
    async () => (await listAnalyticsPresets()).find(hasValues(body)),
  );

export const updateAnalyticsPreset = (id: string, body: UpdateAnalyticsPresetInput) =>
  apiFetch(`PUT ${PRESETS}/:id`, { params: { id }, body }).then(analyticsPresetSchema.parse);

export async function deleteAnalyticsPreset(id: string): Promise<void> {
  await apiFetch(`DELETE ${PRESETS}/:id`, { params: { id }, readResponse: (r) => r.text() });
}
