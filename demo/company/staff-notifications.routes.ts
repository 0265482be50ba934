/*
 * Serves push notification settings at two levels: the switches of one staff member and the
 * defaults of a company. Effective switches are built in layers, from the system defaults through
 * the company's document to what the user saved, and a later layer wins. Each write passes through
 * readSwitches before it is stored, and the handler then reads the documents again, so a write is
 * answered in the same shape as the matching GET.
 */
import type { UnknownRecord } from '@shared/core/guards';
import { badRequest, forbidden } from '../http/refusal';
import { json } from '../http/reply';
import { boolean, record } from '../http/request';
import { route } from '../http/routes';
import { type Caller, holdsOne } from '../people/caller';
import type { RouteFamily } from '../route-family';

const CATEGORIES = ['communication', 'work', 'clients', 'company'];

interface PushType {
  readonly key: string;
  readonly category: (typeof CATEGORIES)[number];
  /** What staff get unless they or their company say otherwise. */
  readonly on: boolean;
}

/** Every push type, in the order in which the settings show them. */
const PUSH_TYPES: readonly PushType[] = [
  { key: 'chat_messages', category: 'communication', on: true },
  { key: 'task_assigned', category: 'work', on: true },
  { key: 'session_reminder', category: 'work', on: false },
  { key: 'client_alert', category: 'clients', on: true },
  { key: 'focus_missing_entry', category: 'clients', on: true },
  { key: 'survey_completed', category: 'clients', on: true },
  { key: 'intake_received', category: 'company', on: true },
  { key: 'weekly_summary', category: 'company', on: false },
];

/**
 * Doubles as the list of known keys: readSwitches accepts a key only if this object has it, so a
 * type added to PUSH_TYPES can be switched without another change.
 */
const SYSTEM_DEFAULTS = Object.fromEntries(PUSH_TYPES.map(({ key, on }) => [key, on]));

/** Reads a map from push type to switch. */
function readSwitches(values: UnknownRecord): UnknownRecord {
  for (const key of Object.keys(values)) {
    // Own properties only, so an inherited name such as "toString" is refused instead of passing
    // as a known switch.
    if (!Object.hasOwn(SYSTEM_DEFAULTS, key)) throw badRequest('Unknown switch', { field: key });
    // Called for its check alone, since the result is dropped and the map goes back as it came.
    boolean(values, key);
  }
  return values;
}

/** Which pushes staff members get, and with which switches new ones start. */
export const routes: RouteFamily = ({ documents, reach }) => {
  const companyDefaults = (caller: Caller) =>
    documents.read('notification-defaults', reach.company(caller));

  const catalogFor = (caller: Caller, preferences: UnknownRecord) => {
    // Holds just the keys that the company has set, so a missing one falls back to the system's
    // value. An override is a differing value, not a stored one: weekly_summary is off by default,
    // so a stored true counts as an override and a stored false does not.
    const deviations = companyDefaults(caller);
    return PUSH_TYPES.map(({ key, category, on }) => ({
      key,
      category,
      pref_key: key,
      current: preferences[key],
      text_key: `notifications.type.${key}`,
      status: 'live',
      is_company_override: (deviations[key] ?? on) !== on,
      company_default: deviations[key] ?? on,
    }));
  };

  const own = (caller: Caller) => {
    // Kept apart from the merged preferences because needs_review depends on it alone: company
    // defaults do not count as the user's own choice.
    const saved = documents.read('staff-notifications', caller.userId);
    // The order of the spreads is the precedence. With session_reminder off in the system and on
    // in the company, a user who saved nothing gets true, and one who saved false keeps false.
    const preferences = { ...SYSTEM_DEFAULTS, ...companyDefaults(caller), ...saved };
    return json({
      preferences,
      catalog: catalogFor(caller, preferences),
      categories: CATEGORIES.map((key) => ({ key, text_key: `notifications.category.${key}` })),
      needs_review: Object.keys(saved).length === 0,
    });
  };

  const company = (caller: Caller) => {
    const defaults = companyDefaults(caller);
    const values = { ...SYSTEM_DEFAULTS, ...defaults };
    const catalog = catalogFor(caller, values);
    return json({ defaults, system_defaults: SYSTEM_DEFAULTS, catalog });
  };

  return [
    route('GET /api/v2/staff/notification-preferences', ({ caller }) => own(caller)),
    route('PATCH /api/v2/staff/notification-preferences', ({ request, caller }) => {
      // Checked before either write, so one unknown key leaves both documents as they were.
      const switches = readSwitches(request.json());
      documents.merge('staff-notifications', caller.userId, switches);
      // The user's flat row of preferences holds the same switches.
      documents.merge('preferences', caller.userId, switches);
      return own(caller);
    }),
    route('GET /api/v2/staff/notification-defaults', ({ caller }) => company(caller)),
    route('PUT /api/v2/staff/notification-defaults', ({ request, caller }) => {
      if (!holdsOne(caller.roles, ['owner', 'manager']))
        throw forbidden('Owners and managers only');
      const defaults = readSwitches(record(request.json(), 'defaults'));
      // Replaced, not merged: a switch left out of the request loses its company default and
      // follows the system again.
      documents.replace('notification-defaults', reach.company(caller), defaults);
      return company(caller);
    }),
  ];
};
