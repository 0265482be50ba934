/*
 * Moves the chosen habits of one phase to another phase of the same client and archives the rest
 * of the old phase's habits. All checks run before the first write, so a refused request changes
 * nothing.
 */
import { notFound, Refusal } from '../http/refusal';
import { json } from '../http/reply';
import { nonEmptyText, textList } from '../http/request';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';

/** Carries habits into the next phase, with their streaks, and archives those left behind. */
export const routes: RouteFamily = ({ database, reach }) => [
  route(
    'POST /api/v2/staff/clients/:clientId/phases/:phaseId/rollover-habits',
    ({ request, params, caller }) => {
      reach.assert(caller, 'edit', 'habits');
      const body = request.json();
      const from = reach.row(caller, 'phases', params.phaseId);
      const to = reach.row(caller, 'phases', nonEmptyText(body, 'to_phase_id'));
      // Both phases must belong to the client in the path; being within the caller's reach isn't
      // enough.
      if (from.user_id !== params.clientId || to.user_id !== params.clientId)
        throw notFound('Phase');
      const habits = database.find('habits', (row) => row.phase_id === from.id && !row.archived_at);
      const carried = new Set<unknown>(textList(body, 'habit_ids'));
      // Each chosen id has to match an unarchived habit of the old phase. With habits A, B and C,
      // the choice A, A, D becomes a set of two with one match, and 1 < 2 refuses it. This also
      // keeps the archived count below correct.
      if (habits.filter(({ id }) => carried.has(id)).length < carried.size) {
        throw new Refusal(409, 'HABIT_NOT_IN_PHASE', 'A habit is no longer part of this phase');
      }
      database.together(() => {
        for (const { id } of habits) {
          const [streak] = database.find('habit_streaks', ({ habit_id }) => habit_id === id);
          // The streak itself isn't touched; its present length is noted as the starting point in
          // the new phase, or 0 if there is none.
          const changes = carried.has(id)
            ? { phase_id: to.id, streak_at_phase_start: streak?.current_streak ?? 0 }
            : { is_active: false, archived_at: database.clock.instant() };
          database.write('habits', { id, ...changes });
        }
      });
      return json({ carried: carried.size, archived: habits.length - carried.size });
    },
  ),
];
