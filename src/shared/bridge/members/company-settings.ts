import type { CompanyChange } from '../company-change';
import { event, request } from '../member';

/** Settings that hold for the whole company. */
export const companySettingsMembers = {
  getCompanySettings: request<[companyId: string], unknown>('companySettings:get'),
  setCompanyCycleTracking: request<
    [{ readonly companyId: string; readonly enabled: boolean | null }],
    unknown
  >('companySettings:setCycleTracking'),
  setCompanyDashboardTemplate: request<
    [{ readonly companyId: string; readonly cards: readonly unknown[] | null }],
    unknown
  >('companySettings:setDashboardTemplate'),
  onCompanySettingsChanged: event<CompanyChange>('companySettings:changed'),
};
