/*
 * Reads and updates the account's notification preferences with a GET and a PUT on the same path.
 * Neither entry has a `failure` of its own, so errors get the default response built from `label`.
 */
import type { ServerNotificationPrefs } from '@shared/bridge/members/notifications';
import { z } from 'zod';
import { fetchRecord } from '../../sdk/call-endpoint';
import { relayed } from '../arguments';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';

const PREFERENCES = '/api/v2/notifications/preferences';

/** The flat preference row that every account has. Staff have a catalogue of their own besides. */
export class NotificationPrefsIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    getNotificationPrefs: {
      label: 'Failed to fetch notification preferences',
      run: () => fetchRecord(`GET ${PREFERENCES}`),
    },
    updateNotificationPrefs: {
      label: 'Failed to update notification preferences',
      args: z.tuple([relayed<ServerNotificationPrefs>().default({})]),
      // An undefined argument has become `{}` in the schema, so the request has a body in that
      // case too.
      run: ([body]) => fetchRecord(`PUT ${PREFERENCES}`, { body }),
    },
  };
}
