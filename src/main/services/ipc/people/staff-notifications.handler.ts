/*
 * Loads and saves two sets of notification switches on the server: a staff member's own and the
 * company's defaults. Each set has one path for reading and writing, and its calls pass the list
 * of fields that the settings page needs. Own preferences are patched, while the defaults are
 * replaced.
 */
import type {
  CompanyNotificationDefaultsResponse as Defaults,
  StaffNotificationPrefsResponse as Prefs,
} from '@shared/bridge/members/notifications';
import { z } from 'zod';
import { fetchRecord } from '../../sdk/call-endpoint';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';
import { messageFirst } from '../server-failure';

const OWN = '/api/v2/staff/notification-preferences';
const DEFAULTS = '/api/v2/staff/notification-defaults';
const MAX_SWITCHES = 64;

/** The settings page is drawn from these. */
const PREFS_FIELDS = ['catalog', 'categories', 'preferences'] as const;
const DEFAULTS_FIELDS = ['catalog', 'defaults', 'system_defaults'] as const;

const switchCount = (switches: object) => Object.keys(switches).length;

/**
 * A switch name has 1 to 64 characters and starts with a lowercase letter, followed by lowercase
 * letters, digits or underscores: `a_1` passes, `A1` and `_a` fail. A set may hold 64 switches. An
 * empty set passes, so an entry that needs at least one must add its own check.
 */
const switches = z
  .record(z.string().regex(/^[a-z][a-z0-9_]{0,63}$/), z.boolean())
  .refine((given) => switchCount(given) <= MAX_SWITCHES);

const fail = (action: string) => messageFirst(`[StaffNotificationsIPC] ${action} failed:`);

/** Which pushes a staff member gets, and with which switches the company's new ones start. */
export class StaffNotificationsIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    staffNotificationPrefs: {
      label: 'Failed to load notification preferences',
      // The empty options hold the second place, so that the field list can follow as the third
      // argument.
      run: () => fetchRecord<Prefs>(`GET ${OWN}`, {}, PREFS_FIELDS),
      failure: fail('get prefs'),
    },
    updateStaffNotificationPrefs: {
      label: 'Failed to save notification preferences',
      args: z.tuple([switches.refine((patch) => switchCount(patch) > 0)]),
      // The switches themselves are the body. An empty patch has been refused by then, as it would
      // change nothing.
      run: ([body]) => fetchRecord<Prefs>(`PATCH ${OWN}`, { body }, PREFS_FIELDS),
      failure: fail('update prefs'),
    },
    companyNotificationDefaults: {
      label: 'Failed to load the company defaults',
      run: () => fetchRecord<Defaults>(`GET ${DEFAULTS}`, {}, DEFAULTS_FIELDS),
      failure: fail('get company defaults'),
    },
    updateCompanyNotificationDefaults: {
      label: 'Failed to save the company defaults',
      // The set is replaced whole, so an empty one returns every switch to the system default.
      args: z.tuple([z.object({ defaults: switches })]),
      // Here the switches sit one level down, in a body of the form `{ defaults: … }`.
      run: ([body]) => fetchRecord<Defaults>(`PUT ${DEFAULTS}`, { body }, DEFAULTS_FIELDS),
      failure: fail('update company defaults'),
    },
  };
}
