import { ApiEndpoints } from '@shared/sdk/schema/endpoints';
import { z } from 'zod';
import { callEndpoint, fetchRecord } from '../../sdk/call-endpoint';
import { relayed } from '../arguments';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';

/** Transcribing and structuring a long recording takes minutes. */
const PLAN_DICTATION_TIMEOUT_MS = 180_000;

const body = relayed<object>().default({});

/** The server turns a spoken or typed plan into a draft, and learns what became of it. */
export class PlanDictationIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    planDictationDictate: {
      label: 'Plan dictation',
      args: z.tuple([body]),
      run: ([request]) =>
        fetchRecord(ApiEndpoints.nsPlanDictation, {
          params: { ns: 'staff' },
          body: request,
          timeoutMs: PLAN_DICTATION_TIMEOUT_MS,
        }),
    },
    planDictationOutcome: {
      label: 'Plan dictation outcome',
      args: z.tuple([z.object({ draftId: z.string('draftId required').min(1), body })]),
      run: async ([outcome]) => {
        await callEndpoint(ApiEndpoints.nsPlanDictationOutcome, {
          params: { ns: 'staff', draftId: outcome.draftId },
          body: outcome.body,
        });
      },
    },
  };
}
