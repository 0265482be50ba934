/*
 * Serves the settings that belong to one person, stored as documents under the caller's user id.
 * Defaults are laid beneath the stored fields on reading and are not saved with them, so a changed
 * default reaches everybody who has not set that field. Notification preferences are merged into
 * their document, while the dashboard's document is replaced as a whole.
 */
import type { UnknownRecord } from '@shared/core/guards';
import { forbidden } from '../http/refusal';
import { json } from '../http/reply';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';

/**
 * Stored fields win over these: with `{ promotional: true }` stored, the response has that value
 * and the defaults for the rest.
 */
const NOTIFICATION_PREFERENCES = {
  enabled: true,
  workout_reminders: true,
  chat_messages: true,
  plan_published: true,
  coach_updates: true,
  promotional: false,
  weekly_summary: true,
  weekly_summary_day: 1,
  weekly_summary_time: '08:00',
  task_assigned: true,
  session_reminder: true,
  client_alert: true,
  survey_completed: true,
  intake_received: true,
  quiet_hours_enabled: false,
  quiet_hours_start: '22:00',
  quiet_hours_end: '07:00',
  timezone: 'Europe/Berlin',
};

/**
 * `configured` goes by the presence of the key, not by its content: `{ metrics: [] }` counts as
 * configured, `{}` does not, though both give an empty list.
 */
const dashboard = (user_id: string, kept: UnknownRecord) => ({
  user_id,
  metrics: kept.metrics ?? [],
  configured: 'metrics' in kept,
});

/** What somebody sets for themselves. */
export const routes: RouteFamily = ({ documents }) => [
  route('GET /api/v2/notifications/preferences', ({ caller }) =>
    json({ ...NOTIFICATION_PREFERENCES, ...documents.read('preferences', caller.userId) }),
  ),
  route('PUT /api/v2/notifications/preferences', ({ request, caller }) => {
    documents.merge('preferences', caller.userId, request.json());
    return json({ success: true, message: 'Preferences saved' });
  }),

  route('GET /api/v2/feature-flags', ({ caller }) =>
    json({ plan_dictation: true, ...documents.read('flags', caller.userId) }),
  ),

  route('GET /api/v2/staff/trainer-dashboard/preferences', ({ caller }) =>
    json(dashboard(caller.userId, documents.read('dashboard', caller.userId))),
  ),
  route('PUT /api/v2/staff/trainer-dashboard/preferences', ({ request, caller }) => {
    const { metrics, initialize_only, user_id } = request.json();
    // A body without `user_id` is refused as well.
    if (user_id !== caller.userId) throw forbidden('These preferences belong to somebody else');
    const kept = documents.read('dashboard', caller.userId);
    // Lets a client offer a first selection without overwriting an existing one: if metrics are
    // stored, they are returned and nothing is written. Any value but `true` replaces them.
    const keeps = initialize_only === true && 'metrics' in kept;
    return json(
      dashboard(
        caller.userId,
        keeps ? kept : documents.replace('dashboard', caller.userId, { metrics }),
      ),
    );
  }),
];
