import { callEndpoint } from '../sdk/call-endpoint';
import { applySyncRowsOrPull } from '../sync/server-commands';

export const phaseRolloverApi = {
  /**
   * Moves the habits into the next phase and archives those left behind, in one transaction of the
   * server. Both phases and the habits must have reached it.
   */
  async rolloverHabits(
    clientId: string,
    phaseId: string,
    body: { readonly to_phase_id: string; readonly habit_ids: readonly string[] },
  ): Promise<void> {
    const response = await callEndpoint(
      'POST /api/v2/staff/clients/:clientId/phases/:phaseId/rollover-habits',
      {
        params: { clientId, phaseId },
        body,
      },
    );
    await applySyncRowsOrPull(response, ['habits', 'habit_streaks']);
  },
};
