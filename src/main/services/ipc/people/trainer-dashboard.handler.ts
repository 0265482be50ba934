/*
 * Loads and saves the selection of dashboard metrics through two server endpoints. The checked
 * `selection` is sent as the body, and both entries leave errors to the default handling.
 */
import { ApiEndpoints } from '@shared/sdk/schema/endpoints';
import { z } from 'zod';
import { fetchRecord } from '../../sdk/call-endpoint';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';

/**
 * All three fields are required, though `metrics` may be empty. Any other field is dropped before
 * the body is sent.
 */
const selection = z.object({
  user_id: z.string(),
  metrics: z.array(z.string()),
  initialize_only: z.boolean(),
});

/** Which metrics a trainer's dashboard shows, on all of their devices. */
export class TrainerDashboardIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    trainerDashboardGet: {
      label: 'Load dashboard selection',
      run: () => fetchRecord(ApiEndpoints.v2StaffGetTrainerDashboardPreferences),
    },
    trainerDashboardSave: {
      label: 'Save dashboard selection',
      args: z.tuple([selection]),
      run: ([body]) => fetchRecord(ApiEndpoints.v2StaffSaveTrainerDashboardPreferences, { body }),
    },
  };
}
