/*
 * Reads, saves and resets a client's dashboard preset, and applies the company's template. Ids and
 * cards are checked first; the three preset requests then go to dashboard-presets, while the
 * template is a single server call. The four share the failure handling that fail builds.
 */
import { z } from 'zod';
import {
  readDashboardPreset,
  resetDashboardPreset,
  saveDashboardPreset,
} from '../../clients/dashboard-presets';
import { fetchRecord } from '../../sdk/call-endpoint';
import { dashboardCards } from '../arguments';
import { BaseIpcHandler } from '../base-ipc-handler';
import { labelled } from '../failure';
import type { RequestTable } from '../request-table';
import { namingAccountChange } from '../server-failure';

/**
 * fail('read preset') uses the label "[ClientDashboardIPC] read preset failed:", wrapped in
 * namingAccountChange.
 */
const fail = (action: string) =>
  namingAccountChange(labelled(`[ClientDashboardIPC] ${action} failed:`));

/** Which cards a client's home screen shows. Read by client, written by contract. */
export class ClientDashboardSettingsIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    getClientDashboardSettings: {
      label: 'Failed to read the dashboard preset',
      args: z.tuple([z.guid()]),
      run: ([clientId], { account }) => readDashboardPreset(account, clientId),
      failure: fail('read preset'),
    },
    saveClientDashboardSettings: {
      label: 'Failed to save the dashboard preset',
      args: z.tuple([z.guid(), dashboardCards]),
      // args is the checked pair of contract id and cards, passed on in that order; unlike read
      // and reset, a save is given no account.
      run: (args) => saveDashboardPreset(...args),
      failure: fail('save preset'),
    },
    resetClientDashboardSettings: {
      label: 'Failed to reset the dashboard preset',
      args: z.tuple([z.guid()]),
      run: ([contractId], { account }) => resetDashboardPreset(account, contractId),
      failure: fail('reset preset'),
    },
    applyClientDashboardTemplate: {
      label: 'Failed to apply the company template',
      // Takes no arguments and sends no body, so the caller cannot choose the template or the
      // clients here.
      run: () => fetchRecord('POST /api/v2/staff/dashboard-settings/apply-to-all'),
      failure: fail('apply template'),
    },
  };
}
