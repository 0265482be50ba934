/*
 * Company settings are read straight from the settings API, whereas both changes go through
 * changeSettings, which compares the company with the current account before it writes and
 * announces.
 */
import { z } from 'zod';
import { broadcast } from '../../broadcast';
import { companySettingsApi } from '../../company/company-settings-api';
import { writeAndAnnounce } from '../announce';
import { dashboardCards, pathId } from '../arguments';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestContext, RequestTable } from '../request-table';
import { relayFailure } from '../server-failure';

/**
 * Refuses a change meant for another company, for instance after a switch of account while the old
 * settings were still on screen. The function isn't async, so this error is thrown at once and not
 * as a rejected promise, and write is never called.
 */
function changeSettings<T>(context: RequestContext, companyId: string, write: () => Promise<T>) {
  if (companyId !== context.account.companyId) throw new Error('Identity changed');
  return writeAndAnnounce(context, write, (change) =>
    broadcast('onCompanySettingsChanged', change),
  );
}

export class CompanySettingsIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    getCompanySettings: {
      label: 'Load company settings',
      args: z.tuple([pathId]),
      run: ([companyId]) => companySettingsApi.get(companyId),
      failure: relayFailure('companySettings:get'),
    },
    setCompanyCycleTracking: {
      label: 'Set cycle tracking',
      args: z.tuple([z.object({ companyId: pathId, enabled: z.boolean().nullable() })]),
      // enabled may also be null, which is passed on as it is and so stays distinct from false.
      run: ([{ companyId, enabled }], context) =>
        changeSettings(context, companyId, () =>
          companySettingsApi.setCycleTracking(companyId, enabled),
        ),
      failure: relayFailure('companySettings:setCycleTracking'),
    },
    setCompanyDashboardTemplate: {
      label: 'Set dashboard template',
      args: z.tuple([z.object({ companyId: pathId, cards: dashboardCards.nullable() })]),
      // Here too null is a valid value and reaches the API unchanged.
      run: ([{ companyId, cards }], context) =>
        changeSettings(context, companyId, () =>
          companySettingsApi.setDashboardTemplate(companyId, cards),
        ),
      failure: relayFailure('companySettings:setDashboardTemplate'),
    },
  };
}
