/*
 * Lets a window read the sync diagnosis, send it to support and add observations of its own.
 * Reading and sending share one way to fail, while an observation fails without a word to the
 * page.
 */
import { asRecord, isOneOf } from '@shared/core/guards';
import { WINDOW_STAGES } from '@shared/mirror/sync-diagnosis';
import {
  emptyDiagnosis,
  readSyncDiagnosis,
  recordObservation,
  sendSyncDiagnosis,
} from '../../sync/diagnosis/sync-diagnosis';
import { BaseIpcHandler } from '../base-ipc-handler';
import { Refusal } from '../failure';
import type { RequestTable } from '../request-table';

/**
 * Only a refusal becomes an empty diagnosis marked as unavailable; other errors are thrown on, so
 * a real defect isn't passed off as a missing sign-in.
 */
function unavailableToStrangers(error: unknown) {
  if (error instanceof Refusal) return emptyDiagnosis('unavailable');
  throw error;
}

/** All open: the diagnosis itself reports when nobody is signed in, and follows the account. */
export class SyncDiagnosisIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    getSyncDiagnosis: {
      label: 'Read the sync diagnosis',
      open: true,
      run: readSyncDiagnosis,
      failure: unavailableToStrangers,
    },
    sendSyncDiagnosis: {
      label: 'Send a support case',
      open: true,
      run: sendSyncDiagnosis,
      failure: unavailableToStrangers,
    },
    observeSyncDiagnosis: {
      label: 'Record an observation',
      open: true,
      // Passes the first argument on unchecked and drops the rest; the check follows in run.
      args: ([observation]) => [observation],
      run: ([raw]) => {
        const observation = asRecord(raw);
        // An observation whose stage isn't one of the window stages is dropped, and the page isn't
        // told.
        if (isOneOf(WINDOW_STAGES, observation.stage)) recordObservation(observation);
      },
      failure: () => undefined,
    },
  };
}
