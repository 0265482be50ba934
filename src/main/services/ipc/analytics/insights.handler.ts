import type { IpcFailure } from '@shared/core/ipc-response';
import { TIMEFRAME_PRESETS } from '@shared/days/timeframe';
import { z } from 'zod';
import { logger } from '../../../logger';
import * as server from '../../analytics/server/insights-client';
import { requiredId } from '../arguments';
import { BaseIpcHandler } from '../base-ipc-handler';
import { failedResponse } from '../failure';
import type { RequestTable } from '../request-table';

const userId = requiredId('userId');
const text = z.string().optional();
const selection = z.object({
  preset: z.enum(TIMEFRAME_PRESETS),
  phaseId: text,
  from: text,
  to: text,
});
const overTimeframe = z.tuple([userId, selection, z.string()]);

const INVALID = 'Invalid parameters';
const id = z.string(INVALID).min(1, INVALID);
const day = z.string(INVALID).regex(/^\d{4}-\d{2}-\d{2}$/, INVALID);
const basalKcal = z.number(INVALID).min(500, INVALID).max(5000, INVALID);

/** The server's code travels as `errorCode`, so pages go by the status and the message. */
function insightsPackFailure(error: unknown): IpcFailure {
  const { code, details: _, ...failure } = failedResponse(error);
  return { ...failure, ...(code && { errorCode: code }) };
}

const failedToLoad = (what: string) => (error: unknown) => {
  logger.error(`[AnalyticsIpcHandler] Error loading ${what}:`, error);
  return insightsPackFailure(error);
};

export class InsightsIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    getStaffTrainingInsights: {
      label: 'Load training insights',
      args: overTimeframe,
      run: (args) => server.getStaffTrainingInsights(...args),
      failure: failedToLoad('training insights'),
    },
    getStaffInsightsSummary: {
      label: 'Load insights summary',
      args: overTimeframe,
      run: (args) => server.getStaffInsightsSummary(...args),
      failure: failedToLoad('insights summary'),
    },
    getStaffNutritionInsights: {
      label: 'Load nutrition insights',
      args: overTimeframe,
      run: (args) => server.getStaffNutritionInsights(...args),
      failure: failedToLoad('nutrition insights'),
    },
    getStaffAdherenceInsights: {
      label: 'Load adherence insights',
      args: overTimeframe,
      run: (args) => server.getStaffAdherenceInsights(...args),
      failure: failedToLoad('adherence insights'),
    },
    getStaffCrossDomainInsights: {
      label: 'Load cross-domain insights',
      args: overTimeframe,
      run: (args) => server.getStaffCrossDomainInsights(...args),
      failure: failedToLoad('cross-domain insights'),
    },
    getStaffErholungInsights: {
      label: 'Load recovery insights',
      args: z.tuple([userId, z.int().positive()]),
      run: (args) => server.getStaffErholungInsights(...args),
      failure: failedToLoad('erholung insights'),
    },
    getStaffBehaviourInsights: {
      label: 'Load behaviour insights',
      args: z.tuple([userId]),
      run: (args) => server.getStaffBehaviourInsights(...args),
      failure: failedToLoad('behaviour insights'),
    },
    getStaffFitnessAge: {
      label: 'Load fitness age',
      args: z.tuple([userId]),
      run: (args) => server.getStaffFitnessAlter(...args),
      failure: failedToLoad('fitness age'),
    },
    getStaffActivityEnergy: {
      label: 'Load activity energy',
      args: z.tuple([id, day.optional()], INVALID),
      run: (args) => server.getStaffActivityEnergy(...args),
      failure: insightsPackFailure,
    },
    putStaffActivityBasal: {
      label: 'Save resting energy',
      args: z.tuple([id, id, basalKcal.nullable()], INVALID),
      run: (args) => server.putStaffActivityBasal(...args),
      failure: insightsPackFailure,
    },
  };
}
