import type { CompanySettingsDto } from '@shared/bridge/members/company-settings';
import type { DashboardCardSlot } from '@shared/clients/dashboard-cards';
import { fetchRecord, unexpectedResponse } from '../sdk/call-endpoint';

const SETTINGS = '/api/v1/companies/:companyId/settings';

const get = (companyId: string) =>
  fetchRecord<CompanySettingsDto>(`GET ${SETTINGS}`, { params: { companyId } });

/** The server takes a missing `allow_client_contacts` as false, so every write repeats it. */
async function write(companyId: string, change: Partial<CompanySettingsDto>) {
  const { allow_client_contacts } = await get(companyId);
  if (allow_client_contacts === undefined) throw unexpectedResponse();
  return fetchRecord<CompanySettingsDto>(`PUT ${SETTINGS}`, {
    params: { companyId },
    body: { allow_client_contacts, ...change },
  });
}

/** The company's settings are never mirrored. */
export const companySettingsApi = {
  get,
  /** Null returns to the brand's default, which is not the same as false. */
  setCycleTracking: (companyId: string, enabled: boolean | null) =>
    write(companyId, { cycle_tracking_enabled: enabled }),
  /** Null deletes the template. */
  setDashboardTemplate: (companyId: string, cards: readonly DashboardCardSlot[] | null) =>
    write(companyId, { dashboard_cards: cards }),
};
