import type { HealthPanelModel, HealthPanelRequest } from '../../metrics/health-panel';
import { request } from '../member';

/** The roster and the preparation of new clients. */
export const clientMembers = {
  getClientRoster: request<[query: unknown], unknown>('clients:getRoster'),
  prepareClient: request<[input: unknown], unknown>('clients:prepare'),
  refreshPreparedClient: request<
    [companyId: string, userId: string, contractId: string],
    { readonly roster_synced: boolean }
  >('clients:refreshPrepared'),
  getClientHealthPanel: request<[query: HealthPanelRequest], HealthPanelModel>(
    'clientActivity:healthPanel',
  ),
  getTrainerClients: request<[trainerId?: string], readonly unknown[]>(
    'contracts:getTrainerClients',
  ),
};
