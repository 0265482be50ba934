/*
 * Passes requests about analytics jobs and saved presets on to the server. Arguments are checked
 * against the shared schemas first, so a malformed request is answered here and never sent.
 * Submitting a job and reading its result are separate requests: the page asks again by job id
 * until the job is done. Nothing here keeps state between them.
 */
import {
  analyticsJobTypeSchema,
  createPresetSchema,
  jobConfigSchema,
  jobOptionsSchema,
  updatePresetSchema,
} from '@shared/analytics/analytics-jobs';
import { z } from 'zod';
import * as server from '../../analytics/server/jobs-client';
import { requiredId } from '../arguments';
import { BaseIpcHandler } from '../base-ipc-handler';
import { unlabelled } from '../failure';
import type { RequestTable } from '../request-table';

export class AnalyticsJobsIpcHandler extends BaseIpcHandler {
  /**
   * These failures use `unlabelled` throughout, not `readFailure`, so there is no special answer
   * for an overtaken query.
   */
  readonly requests: RequestTable = {
    submitAnalyticsJob: {
      label: 'Submit job',
      args: z.tuple([
        requiredId('clientId'),
        analyticsJobTypeSchema,
        jobConfigSchema,
        jobOptionsSchema.optional(),
      ]),
      // The options may be missing, in which case the call gets three arguments or an undefined
      // fourth.
      run: (args) => server.submitAnalyticsJob(...args),
      failure: unlabelled('[AnalyticsIpcHandler] Error submitting job:'),
    },
    listAnalyticsJobs: {
      label: 'Load jobs',
      run: server.listAnalyticsJobs,
      failure: unlabelled('[AnalyticsIpcHandler] Error listing jobs:'),
    },
    getAnalyticsJob: {
      label: 'Load job',
      args: z.tuple([requiredId('jobId')]),
      run: ([id]) => server.getAnalyticsJob(id),
      failure: unlabelled('[AnalyticsIpcHandler] Error getting job:'),
    },
    cancelAnalyticsJob: {
      label: 'Cancel job',
      args: z.tuple([requiredId('jobId')]),
      run: ([id]) => server.cancelAnalyticsJob(id),
      failure: unlabelled('[AnalyticsIpcHandler] Error cancelling job:'),
    },

    listAnalyticsPresets: {
      label: 'Load presets',
      run: server.listAnalyticsPresets,
      failure: unlabelled('[AnalyticsIpcHandler] Error listing presets:'),
    },
    createAnalyticsPreset: {
      label: 'Create preset',
      args: z.tuple([createPresetSchema]),
      run: ([input]) => server.createAnalyticsPreset(input),
      failure: unlabelled('[AnalyticsIpcHandler] Error creating preset:'),
    },
    updateAnalyticsPreset: {
      label: 'Update preset',
      args: z.tuple([requiredId('presetId'), updatePresetSchema]),
      // The id goes into the path. A `presetId` repeated in the input does not reach the request
      // body.
      run: (args) => server.updateAnalyticsPreset(...args),
      failure: unlabelled('[AnalyticsIpcHandler] Error updating preset:'),
    },
    deleteAnalyticsPreset: {
      label: 'Delete preset',
      args: z.tuple([requiredId('presetId')]),
      run: ([id]) => server.deleteAnalyticsPreset(id),
      failure: unlabelled('[AnalyticsIpcHandler] Error deleting preset:'),
    },
  };
}
