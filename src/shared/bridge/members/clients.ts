import type {
  ClientPreparationInput,
  ClientPreparationResult,
  PreparedClientRefreshInput,
} from '../../clients/preparation';
import type { ClientRosterQuery, ClientRosterResult } from '../../clients/roster';
import type { HealthPanelModel, HealthPanelRequest } from '../../metrics/health-panel';
import type { TableRow } from '../../sdk/table-row';
import { request } from '../member';

/** The roster and the preparation of new clients. */
export const clientMembers = {
  getClientRoster: request<[query?: ClientRosterQuery], ClientRosterResult>('clients:getRoster'),
  prepareClient: request<[input: ClientPreparationInput], ClientPreparationResult>(
    'clients:prepare',
  ),
  refreshPreparedClient: request<
    [input: PreparedClientRefreshInput],
    { readonly roster_synced: boolean }
  >('clients:refreshPrepared'),
  getClientHealthPanel: request<[query: HealthPanelRequest], HealthPanelModel>(
    'clientActivity:healthPanel',
  ),
  getTrainerClients: request<[trainerId?: string], readonly TableRow<'client_contracts'>[]>(
    'contracts:getTrainerClients',
  ),
};
