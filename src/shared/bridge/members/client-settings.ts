/*
 * Types the calls for a client's feature switches, focus ranks and dashboard cards, which go by
 * two kinds of id. The switches and the reading of a dashboard take a client id, while saving or
 * resetting a dashboard and ranking a metric take a contract id. The change event covers the
 * switches alone and brings only ids, so a listener has to read the switches again.
 */
import type { DashboardCardSlot, DashboardPreset } from '../../clients/dashboard-cards';
import type { V2ClientMetricSetting } from '../../contracts/contract-types';
import { event, request } from '../member';

/**
 * The keys are open, and a key that isn't there reads as undefined, which a truth test treats like
 * false.
 */
type Switches = Readonly<Record<string, boolean>>;

/** A client's features, focus metrics and dashboard. */
export const clientSettingsMembers = {
  getClientFeatureSettings: request<[clientId: string], Switches>('clientFeatureSettings:get'),
  updateClientFeatureSettings: request<[clientId: string, settings: Switches], Switches>(
    'clientFeatureSettings:update',
  ),
  onClientFeatureSettingsChanged: event<{ readonly clientId: string; readonly companyId: string }>(
    'clientFeatureSettings:changed',
  ),
  updateClientMetricSetting: request<
    [contractId: string, metricId: string, body: { readonly focus_rank: number | null }],
    V2ClientMetricSetting
  >('client-metric-settings:update'),
  getClientDashboardSettings: request<[clientId: string], DashboardPreset>(
    'clientDashboardSettings:get',
  ),
  saveClientDashboardSettings: request<
    [contractId: string, cards: readonly DashboardCardSlot[]],
    { readonly id: string }
  >('clientDashboardSettings:save'),
  resetClientDashboardSettings: request<[contractId: string]>('clientDashboardSettings:reset'),
  applyClientDashboardTemplate: request<[], { readonly applied: number }>(
    'clientDashboardSettings:applyToAll',
  ),
};
