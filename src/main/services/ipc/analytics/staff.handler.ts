/*
 * Passes requests for staff, goal and churn reports on to the server client. Each entry that takes
 * arguments checks them with a tuple, whose order must match the parameters of the function it is
 * spread into. Most results are returned as they come; the goals by client and the churn
 * predictions are reshaped here first. As no entry is open, the base class requires a signed-in
 * account and withholds the result if that account changes meanwhile.
 */
import { churnReport } from '@shared/analytics/churn-report';
import {
  goalFiltersSchema,
  goalScopeSchema,
  packClientRollup,
} from '@shared/analytics/goal-rollups';
import { staffActivityFiltersSchema } from '@shared/analytics/staff-reports';
import { z } from 'zod';
import * as server from '../../analytics/server/staff-client';
import { heavyTurn } from '../../heavy-turn';
import { requiredId } from '../arguments';
import { BaseIpcHandler } from '../base-ipc-handler';
import { unlabelled } from '../failure';
import type { RequestTable } from '../request-table';

/**
 * Whole numbers from 1 up: 30 passes, while 0, -7 and 1.5 are refused with the base class's
 * standard text, as no message is given here.
 */
const days = z.int().positive();
const filters = goalFiltersSchema.optional();

/** The server's reports on the staff, their clients' goals and who may leave. */
export class StaffAnalyticsIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    queryStaffActivity: {
      label: 'Load staff activity',
      args: z.tuple([staffActivityFiltersSchema]),
      run: (args) => server.queryStaffActivity(...args),
      failure: unlabelled('[AnalyticsIpcHandler] Error querying staff activity:'),
    },
    listStaffTrainers: {
      label: 'Load trainers',
      args: z.tuple([days]),
      run: (args) => server.listStaffTrainers(...args),
      failure: unlabelled('[AnalyticsIpcHandler] Error listing staff trainers:'),
    },
    getStaffTrainer: {
      label: 'Load trainer',
      args: z.tuple([requiredId('trainerId'), days]),
      // The id comes first in the tuple, so for ['', 0] its issue is the first one and the page
      // reads "trainerId is required", not the standard text for the days.
      run: (args) => server.getStaffTrainer(...args),
      failure: unlabelled('[AnalyticsIpcHandler] Error getting staff trainer:'),
    },
    compareStaffTrainers: {
      label: 'Compare trainers',
      args: z.tuple([days]),
      run: (args) => server.compareStaffTrainers(...args),
      failure: unlabelled('[AnalyticsIpcHandler] Error comparing staff:'),
    },
    listStaffManagers: {
      label: 'Load managers',
      args: z.tuple([days]),
      run: (args) => server.listStaffManagers(...args),
      failure: unlabelled('[AnalyticsIpcHandler] Error listing staff managers:'),
    },
    getStaffManager: {
      label: 'Load manager',
      args: z.tuple([requiredId('managerId'), days]),
      run: (args) => server.getStaffManager(...args),
      failure: unlabelled('[AnalyticsIpcHandler] Error getting staff manager:'),
    },
    listGoalsByManager: {
      label: 'Load goals by manager',
      args: z.tuple([filters]),
      run: (args) => server.listGoalsByManager(...args),
      failure: unlabelled('[AnalyticsIpcHandler] Error listing goals by manager:'),
    },
    listGoalsByTrainer: {
      label: 'Load goals by trainer',
      args: z.tuple([filters, z.string().optional()]),
      run: (args) => server.listGoalsByTrainer(...args),
      failure: unlabelled('[AnalyticsIpcHandler] Error listing goals by trainer:'),
    },
    listGoalsByClient: {
      label: 'Load goals by client',
      args: z.tuple([filters, z.string().optional()]),
      run: async (args) => {
        const rollup = await server.listGoalsByClient(...args);
        // The packing starts only once this resolves. The wait is part of `run`, so a change of
        // account during it still withholds the rollup.
        await heavyTurn();
        return packClientRollup(rollup);
      },
      failure: unlabelled('[AnalyticsIpcHandler] Error listing goals by client:'),
    },
    listGoalCategories: {
      label: 'Load goal categories',
      run: server.listGoalCategories,
      failure: unlabelled('[AnalyticsIpcHandler] Error listing goal categories:'),
    },
    listGoalCompletionEvents: {
      label: 'Load completed goals',
      args: z.tuple([filters, goalScopeSchema.optional(), z.int().optional()]),
      // The arguments go by position: a page that gives only the number must pass undefined for
      // the filters and the scope before it.
      run: (args) => server.listGoalCompletionEvents(...args),
      failure: unlabelled('[AnalyticsIpcHandler] Error listing goal completion events:'),
    },
    getChurnPredictions: {
      label: 'Load churn predictions',
      args: z.tuple([requiredId('companyId'), z.int().positive().optional()]),
      run: async ([companyId, limit]) => {
        // The server is asked by company alone. The limit is applied afterwards by `churnReport`,
        // so a smaller limit doesn't change this call.
        const response = await server.getCompanyChurnPredictions(companyId);
        await heavyTurn();
        return churnReport(response, limit);
      },
      // With the status, so that the page can tell a missing right from an outage.
      failure: unlabelled('[AnalyticsIpcHandler] Error loading churn predictions:'),
    },
  };
}
