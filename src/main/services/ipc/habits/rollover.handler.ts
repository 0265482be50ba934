/*
 * Asks the server to carry a client's habits over from one phase to another, after the local
 * changes to both tables have been sent.
 */
import { z } from 'zod';
import { phaseRolloverApi } from '../../habits/phase-rollover';
import { flushFirst } from '../../sync/server-commands';
import { pathId } from '../arguments';
import { BaseIpcHandler } from '../base-ipc-handler';
import { Refusal } from '../failure';
import type { RequestTable } from '../request-table';
import { relayFailure } from '../server-failure';

const rollover = z.object({
  clientId: pathId,
  fromPhaseId: pathId,
  toPhaseId: pathId,
  habitIds: z.array(pathId),
});

const stillSyncing = () =>
  new Refusal({ success: false, error: 'Plan changes are still syncing. Please try again.' });

export class HabitRolloverIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    rolloverHabits: {
      label: 'Carry habits over',
      args: z.tuple([rollover]),
      run: async ([{ clientId, fromPhaseId, toPhaseId, habitIds }]) => {
        // The server can only carry over what it knows. A phase or habit still waiting in the
        // queue has to arrive first; if it cannot, the page is told to try again.
        await flushFirst(['phases', 'habits'], stillSyncing());
        const body = { to_phase_id: toPhaseId, habit_ids: habitIds };
        await phaseRolloverApi.rolloverHabits(clientId, fromPhaseId, body);
      },
      failure: relayFailure('phases:rolloverHabits'),
    },
  };
}
