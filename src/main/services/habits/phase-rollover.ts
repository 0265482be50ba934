import { callEndpoint } from '../sdk/call-endpoint';
import { sendOnce } from '../sdk/send-once';
import { applySyncRowsOrPull, arrivalIn } from '../sync/server-commands';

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
    const route = 'POST /api/v2/staff/clients/:clientId/phases/:phaseId/rollover-habits';
    const [id] = body.habit_ids;
    const left = { phase_id: phaseId, archived_at: { not: null } };
    const arrival = arrivalIn('habits', id ? { id, phase_id: body.to_phase_id } : left);
    // A second attempt would be told that the habits are no longer in their phase.
    const response = await sendOnce<unknown>(
      [phaseId, body],
      () => callEndpoint(route, { params: { clientId, phaseId }, body }),
      arrival,
    );
    await applySyncRowsOrPull(response, ['habits', 'habit_streaks']);
  },
};
