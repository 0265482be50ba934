/*
 * Passes the staff insight requests of the pages on to the server's API after checking their
 * arguments. Most entries are built by `loads`, which adds the label, the logging and the failure;
 * the two activity energy entries are written out and do not log here. Both kinds answer a failure
 * through `insightsPackFailure`, so pages find status, message and `errorCode` in the same places.
 */
import { failedResponse, type IpcFailure } from '@shared/core/ipc-response';
import { TIMEFRAME_PRESETS } from '@shared/days/timeframe';
import { z } from 'zod';
import { logger } from '../../../logger';
import * as api from '../../analytics/server/insights-client';
import { requiredId } from '../arguments';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';

const userId = requiredId('userId');
const text = z.string().optional();
/**
 * Whether `phaseId`, `from` or `to` suits the chosen preset is not checked here.
 */
const selection = z.object({
  preset: z.enum(TIMEFRAME_PRESETS),
  phaseId: text,
  from: text,
  to: text,
});
/**
 * The last string is the caller's current day: a custom range from 2026-10-01 without `to` ends on
 * it.
 */
const period = z.tuple([userId, selection, z.string()]);
const client = z.tuple([userId]);

/**
 * Given to the type check and to the limits, so a wrong type and a wrong value read the same to
 * the page.
 */
const INVALID = 'Invalid parameters';
const id = z.string(INVALID).min(1, INVALID);
/**
 * Months and days need two digits: 2026-1-05 is refused.
 */
const day = z.string(INVALID).regex(/^\d{4}-\d{2}-\d{2}$/, INVALID);
/**
 * Both limits are allowed values: 500 passes, 499.9 does not.
 */
const basalKcal = z.number(INVALID).min(500, INVALID).max(5000, INVALID);

/** The server's code travels as `errorCode`, so pages go by the status and the message. */
function insightsPackFailure(error: unknown): IpcFailure {
  const { code, details: _, ...failure } = failedResponse(error);
  // Without a code the key is left out altogether.
  return { ...failure, ...(code && { errorCode: code }) };
}

/**
 * `Args` ties the schema to the parameters of `load`, so a mismatch between them does not compile.
 */
const loads = <Args extends readonly unknown[], Data>(
  what: string,
  args: z.ZodType<Args>,
  load: (...args: Args) => Promise<Data>,
) => ({
  label: `Load ${what}`,
  args,
  run: (given: Args) => load(...given),
  failure(error: unknown) {
    logger.error(`[AnalyticsIpcHandler] Error loading ${what}:`, error);
    return insightsPackFailure(error);
  },
});

export class InsightsIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    getStaffTrainingInsights: loads('training insights', period, api.getStaffTrainingInsights),
    getStaffInsightsSummary: loads('insights summary', period, api.getStaffInsightsSummary),
    getStaffNutritionInsights: loads('nutrition insights', period, api.getStaffNutritionInsights),
    getStaffAdherenceInsights: loads('adherence insights', period, api.getStaffAdherenceInsights),
    getStaffCrossDomainInsights: loads(
      'cross-domain insights',
      period,
      api.getStaffCrossDomainInsights,
    ),
    getStaffErholungInsights: loads(
      'erholung insights',
      z.tuple([userId, z.int().positive()]),
      api.getStaffErholungInsights,
    ),
    getStaffBehaviourInsights: loads('behaviour insights', client, api.getStaffBehaviourInsights),
    getStaffFitnessAge: loads('fitness age', client, api.getStaffFitnessAlter),
    getStaffActivityEnergy: {
      label: 'Load activity energy',
      args: z.tuple([id, day.optional()], INVALID),
      run: (args) => api.getStaffActivityEnergy(...args),
      failure: insightsPackFailure,
    },
    putStaffActivityBasal: {
      label: 'Save resting energy',
      args: z.tuple([id, id, basalKcal.nullable()], INVALID),
      // Null is a value of its own here and is sent to the server, whereas leaving the third
      // argument out is refused.
      run: (args) => api.putStaffActivityBasal(...args),
      failure: insightsPackFailure,
    },
  };
}
