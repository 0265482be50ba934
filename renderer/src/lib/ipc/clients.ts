/*
 * Binds the bridge's members for clients, their settings and notifications to plain objects that
 * the page can call. Each name is looked up on window.desktopApi at the call, not at import, so
 * loading this module needs no bridge. Requests resolve to envelopes whose success flag the caller
 * must check, but they can also reject, and without any bridge object a call throws.
 */
import { dlog } from '../data-logger';
import { empty, event, oneWay, request } from './bridge-calls';

const companyProfiles = request('getCompanyProfiles', empty([]));
const refreshPreparedClient = request('refreshPreparedClient');
const updateCompanyDefaults = request('updateCompanyNotificationDefaults');

/**
 * The first query of every window's names: its progress is logged, since the boot depends on it.
 */
async function getCompanyProfiles(companyId?: string) {
  // Optional chaining lets the log lines below run even without a bridge; the request itself then
  // throws, and this async function rejects.
  const offered = typeof window.desktopApi?.getCompanyProfiles === 'function';
  dlog.ipc('clients.getCompanyProfiles:call', companyId, undefined);
  dlog.ipc('clients.getCompanyProfiles:hasMethod', undefined, offered);
  // With the member missing, the fallback is a successful empty list, so this warning is what
  // tells it from a company without profiles.
  if (!offered) dlog.warn('[IPC]', 'getCompanyProfiles is not available');
  const response = await companyProfiles(companyId);
  const data = response.success ? response.data : undefined;
  // An empty list logs length 0, a failed response "N/A".
  dlog.ipc('clients.getCompanyProfiles:result', undefined, {
    success: response.success,
    type: typeof data,
    isList: Array.isArray(data),
    length: data?.length ?? 'N/A',
  });
  return response;
}

/**
 * Where empty([]) is given, a bridge without that member yields a successful empty list; the
 * others yield a failure. A member that exists but has no handler fails in both cases.
 */
export const clients = {
  duplicates: request('profileDuplicates'),
  healthPanel: request('getClientHealthPanel'),
  getRoster: request('getClientRoster'),
  prepare: request('prepareClient'),
  // All three ids are strings, so the compiler can't notice a swapped order.
  refreshPrepared: (company_id: string, user_id: string, contract_id: string) =>
    refreshPreparedClient({ company_id, user_id, contract_id }),
  getDirectory: request('getDirectory'),
  getCompanyProfiles,
  searchProfiles: request('searchProfiles', empty([])),
  getOwnProfile: request('getOwnProfile', {
    success: false,
    error: 'getOwnProfile is not available',
  }),
  updateOwnProfile: request('updateOwnProfile', {
    success: false,
    error: 'updateOwnProfile is not available',
  }),
  getTrainerClients: request('getTrainerClients', empty([])),
  getClientContracts: request('getClientContracts', empty([])),
  getCourseProgress: request('getClientCourseProgress'),
  getCompanyCoaching: request('getCompanyCoaching'),
  getAdminOverview: request('getAdminOverview'),
  getContractSummary: request('getContractSummary'),
};

export const clientMedia = {
  listPhotos: request('clientMediaListPhotos'),
  loadPhoto: request('clientMediaLoadPhoto'),
};

/**
 * onChanged returns the unsubscribe function, or one that does nothing if the bridge lacks the
 * event.
 */
export const clientFeatureSettings = {
  get: request('getClientFeatureSettings'),
  update: request('updateClientFeatureSettings'),
  onChanged: event('onClientFeatureSettingsChanged'),
};

export const clientMetricSettings = {
  update: request('updateClientMetricSetting'),
};

export const clientDashboardSettings = {
  get: request('getClientDashboardSettings'),
  save: request('saveClientDashboardSettings'),
  reset: request('resetClientDashboardSettings'),
  applyToAll: request('applyClientDashboardTemplate'),
};

/**
 * setGate returns nothing, so a caller can't learn whether the message arrived.
 */
export const notifications = {
  getPrefs: request('getNotificationPrefs'),
  /** The response only acknowledges; bring your copy up to date from what you sent. */
  updatePrefs: request('updateNotificationPrefs'),
  setGate: oneWay('setNotificationGate'),
  onNavigate: event('onNotificationNavigate'),
};

export const staffNotifications = {
  getPrefs: request('staffNotificationPrefs'),
  updatePrefs: request('updateStaffNotificationPrefs'),
  getCompanyDefaults: request('companyNotificationDefaults'),
  // The bridge expects the map wrapped in an object under "defaults"; callers pass the bare map.
  updateCompanyDefaults: (defaults: Readonly<Record<string, boolean>>) =>
    updateCompanyDefaults({ defaults }),
};
