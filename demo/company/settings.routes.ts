import { asRecord, isRecord, type UnknownRecord } from '@shared/core/guards';
import { badRequest, forbidden } from '../http/refusal';
import { json } from '../http/reply';
import { boolean, nonEmptyText, record, text } from '../http/request';
import { type Call, route } from '../http/routes';
import { holdsOne } from '../people/caller';
import type { RouteFamily } from '../route-family';

const LONGEST_ADDRESS = 500;

/** Which features a client sees unless the trainer decides otherwise. */
const CLIENT_FEATURES = {
  exercise_library: true,
  workout: true,
  nutrition: true,
  meal_schedule: true,
  supplements: true,
  habits: true,
  cycle_tracking: true,
  analytics: true,
  steroid_plotter: true,
};

const INTAKE = { privacy_url: '', imprint_url: '', reply_note: '', default_country: '' };

const ALERT_RULES: Readonly<Record<string, UnknownRecord>> = {
  no_workout: { days: 7 },
  focus_missing_entry: { days: 5 },
  contract_expiring: { days: 30 },
  missed_habit_checkins: { days: 4 },
  workout_adherence: { percent: 60 },
  weight_trend: { percent: 3 },
  overdue_tasks: { days: 3 },
  unanswered_survey: { days: 5 },
};

const CLIENT_PREFERENCES = {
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

/** Settings of the company, of its clients and of the person who asks. */
export const routes: RouteFamily = ({ database, documents, reach }) => {
  const companySettings = (companyId: string) => {
    const { cycle_tracking_enabled = null, dashboard_cards = null } = documents.read(
      'company',
      companyId,
    );
    return {
      allow_client_contacts: database.get('companies', companyId)?.allow_client_contacts === true,
      cycle_tracking_enabled,
      cycle_tracking_default: true,
      cycle_tracking_effective: cycle_tracking_enabled ?? true,
      dashboard_cards,
    };
  };
  const ownCompany = ({ params, caller }: Call): string => {
    const company = reach.company(caller);
    if (params.companyId !== company) throw forbidden('This is another company');
    return company;
  };
  const alertRule = (company: string, rule_kind: string) => {
    const kept = asRecord(documents.read('alert-rules', company)[rule_kind]);
    return { rule_kind, enabled: true, thresholds: ALERT_RULES[rule_kind], ...kept };
  };

  return [
    route('GET /api/v1/companies/:companyId/settings', (call) =>
      json(companySettings(ownCompany(call))),
    ),
    route('PUT /api/v1/companies/:companyId/settings', (call) => {
      const company = ownCompany(call);
      reach.assert(call.caller, 'edit', 'companies');
      const body = call.request.json();
      // Left out, the switch goes off: it is written with every save.
      const allow_client_contacts = boolean.optional(body, 'allow_client_contacts') ?? false;
      documents.merge('company', company, {
        ...nullable(body, 'cycle_tracking_enabled', boolean),
        ...nullable(body, 'dashboard_cards', dashboardCards),
      });
      database.write('companies', { id: company, allow_client_contacts });
      return json(companySettings(company));
    }),

    route('GET /api/v2/staff/company', ({ caller }) => {
      const company = reach.company(caller);
      const intake = { ...INTAKE, ...documents.read('intake', company) };
      return json({ ...database.get('companies', company), intake });
    }),
    route('PATCH /api/v2/staff/company', ({ request, caller }) => {
      reach.assert(caller, 'edit', 'companies');
      const company = reach.company(caller);
      const changes = record(request.json(), 'intake');
      for (const field of Object.keys(changes)) {
        if (!Object.hasOwn(INTAKE, field)) throw badRequest('Unknown setting', { field });
        const isLong = text(changes, field).length > LONGEST_ADDRESS;
        if (isLong && field.endsWith('_url'))
          throw badRequest('The address is too long', { field });
      }
      const intake = { ...INTAKE, ...documents.merge('intake', company, changes) };
      return json({ ...database.get('companies', company), intake });
    }),

    route('GET /api/v2/staff/clients/:clientId/feature-settings', ({ params, caller }) => {
      const { id } = reach.row(caller, 'profiles', params.clientId);
      return json({ ...CLIENT_FEATURES, ...documents.read('features', String(id)) });
    }),
    route('PUT /api/v2/staff/clients/:clientId/feature-settings', ({ request, params, caller }) => {
      const { id } = reach.row(caller, 'profiles', params.clientId);
      const changes = request.json();
      for (const feature of Object.keys(changes)) boolean(changes, feature);
      return json({ ...CLIENT_FEATURES, ...documents.merge('features', String(id), changes) });
    }),

    route('GET /api/v2/staff/alert-rules', ({ caller }) => {
      const company = reach.company(caller);
      return json({ rules: Object.keys(ALERT_RULES).map((kind) => alertRule(company, kind)) });
    }),
    route('PUT /api/v2/staff/alert-rules/:rule_kind', ({ request, params, caller }) => {
      if (!holdsOne(caller.roles, ['owner', 'manager']))
        throw forbidden('Owners and managers only');
      const company = reach.company(caller);
      const kind = nonEmptyText(params, 'rule_kind');
      if (!Object.hasOwn(ALERT_RULES, kind))
        throw badRequest('Unknown rule', { field: 'rule_kind' });
      const body = request.json();
      const rule = { enabled: boolean(body, 'enabled'), thresholds: record(body, 'thresholds') };
      documents.merge('alert-rules', company, { [kind]: rule });
      return json(alertRule(company, kind));
    }),

    route('GET /api/v2/notifications/preferences', ({ caller }) =>
      json({ ...CLIENT_PREFERENCES, ...documents.read('preferences', caller.userId) }),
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
      if (user_id !== caller.userId) throw forbidden('These preferences belong to somebody else');
      const kept = documents.read('dashboard', caller.userId);
      const keeps = initialize_only === true && 'metrics' in kept;
      return json(
        dashboard(
          caller.userId,
          keeps ? kept : documents.replace('dashboard', caller.userId, { metrics }),
        ),
      );
    }),
  ];
};

/** The member when the body has it: null clears the setting, all else must be of its kind. */
const nullable = (
  body: UnknownRecord,
  name: string,
  read: (body: UnknownRecord, name: string) => unknown,
): UnknownRecord => (name in body ? { [name]: body[name] === null ? null : read(body, name) } : {});

/** Which cards the clients' home screens show. Hiding all is not the same as having no list. */
function dashboardCards(body: UnknownRecord, field: string): unknown {
  const cards = body[field];
  if (!Array.isArray(cards) || cards.length === 0 || !cards.every(isRecord)) {
    throw badRequest('Cards are a list with at least one; null removes it', { field });
  }
  return cards.map((card) => ({
    id: nonEmptyText(card, 'id'),
    visible: boolean(card, 'visible'),
    locked: boolean(card, 'locked'),
  }));
}

const dashboard = (user_id: string, kept: UnknownRecord) => ({
  user_id,
  metrics: kept.metrics ?? [],
  configured: 'metrics' in kept,
});
