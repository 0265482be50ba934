import { z } from 'zod';
import { fetchRecord } from '../../sdk/call-endpoint';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';
import { messageFirst } from '../server-failure';

const OWN = '/api/v2/staff/notification-preferences';
const DEFAULTS = '/api/v2/staff/notification-defaults';
const MAX_SWITCHES = 64;

const switchCount = (switches: object) => Object.keys(switches).length;

const switches = z
  .record(z.string().regex(/^[a-z][a-z0-9_]{0,63}$/), z.boolean())
  .refine((given) => switchCount(given) <= MAX_SWITCHES);

const fail = (action: string) => messageFirst(`[StaffNotificationsIPC] ${action} failed:`);

/** Which pushes a staff member gets, and with which switches the company's new ones start. */
export class StaffNotificationsIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    staffNotificationPrefs: {
      label: 'Failed to load notification preferences',
      run: () => fetchRecord(`GET ${OWN}`),
      failure: fail('get prefs'),
    },
    updateStaffNotificationPrefs: {
      label: 'Failed to save notification preferences',
      args: z.tuple([switches.refine((patch) => switchCount(patch) > 0)]),
      run: ([body]) => fetchRecord(`PATCH ${OWN}`, { body }),
      failure: fail('update prefs'),
    },
    companyNotificationDefaults: {
      label: 'Failed to load the company defaults',
      run: () => fetchRecord(`GET ${DEFAULTS}`),
      failure: fail('get company defaults'),
    },
    updateCompanyNotificationDefaults: {
      label: 'Failed to save the company defaults',
      // The set is replaced whole, so an empty one returns every switch to the system default.
      args: z.tuple([z.object({ defaults: switches })]),
      run: ([body]) => fetchRecord(`PUT ${DEFAULTS}`, { body }),
      failure: fail('update company defaults'),
    },
  };
}
