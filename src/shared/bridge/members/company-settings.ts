/*
 * Types the settings of a whole company: one read, two writes and a change event. Both writes
 * answer with the full record, so a caller can replace what it holds without reading again. In
 * either write null is a value of its own and doesn't mean "leave unchanged".
 */
import type { DashboardCardSlot } from '../../clients/dashboard-cards';
import type { CompanyChange } from '../company-change';
import { event, request } from '../member';

export interface CompanySettingsDto {
  readonly allow_client_contacts: boolean;
  /** Null leaves it to the brand's default. */
  readonly cycle_tracking_enabled: boolean | null;
  readonly cycle_tracking_default: boolean;
  /**
   * Comes along with the choice and the default, so a reader needn't work it out from those two.
   */
  readonly cycle_tracking_effective: boolean;
  /** The template for the clients' home screens; null when there is none. */
  readonly dashboard_cards: readonly DashboardCardSlot[] | null;
}

export const companySettingsMembers = {
  getCompanySettings: request<[companyId: string], CompanySettingsDto>('companySettings:get'),
  setCompanyCycleTracking: request<
    [{ readonly companyId: string; readonly enabled: boolean | null }],
    CompanySettingsDto
  >('companySettings:setCycleTracking'),
  setCompanyDashboardTemplate: request<
    [{ readonly companyId: string; readonly cards: readonly DashboardCardSlot[] | null }],
    CompanySettingsDto
  >('companySettings:setDashboardTemplate'),
  onCompanySettingsChanged: event<CompanyChange>('companySettings:changed'),
};
