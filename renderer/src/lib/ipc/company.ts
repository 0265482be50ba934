/*
 * Binds the calls around invitations, intake, payments, company settings, the audit trail, feature
 * flags and legal consent to bridge members by name. The second argument of `request` is the
 * answer a page gets when the bridge lacks that member; without one it gets a `Not available`
 * failure. That choice decides whether a gap reads as a refusal or as an empty result. `event`
 * binds a subscription instead of a call.
 */
import type { DashboardCardSlot } from '@shared/clients/dashboard-cards';
import type { IpcFailure } from '@shared/core/ipc-response';
import { empty, event, request } from './bridge-calls';

/**
 * The lists and the send statistics can come back empty, but a write that reached nobody has to
 * fail, and so does `emailExists`, which could otherwise only guess an answer.
 */
export const invitations = {
  onChanged: event('onInvitationsChanged'),
  create: request('createInvitation'),
  send: request('sendInvitation'),
  revoke: request('revokeInvitation'),
  getSendStats: request('getInvitationSendStats', empty({})),
  emailExists: request('emailExists'),
  list: request('listInvitations', empty([])),
  listPending: request('listPendingInvitations', empty([])),
  accept: request('acceptInvitation'),
};

/** Lives on the server alone, so a missing member must never look like an empty inbox. */
export const intake = {
  listLinks: request('intakeListLinks'),
  createLink: request('intakeCreateLink'),
  updateLink: request('intakeUpdateLink'),
  deleteLink: request('intakeDeleteLink'),
  linkQr: request('intakeLinkQr'),
  saveLinkQr: request('intakeSaveLinkQr'),
  listSubmissions: request('intakeListSubmissions'),
  getSubmission: request('intakeGetSubmission'),
  adopt: request('intakeAdoptSubmission'),
  reject: request('intakeRejectSubmission'),
  unreadCount: request('intakeUnreadCount'),
  getSettings: request('intakeGetSettings'),
  updateSettings: request('intakeUpdateSettings'),
};

const noPayments: IpcFailure = { success: false, error: 'Payments are not available' };

/**
 * Of the requests here, `listOffers` alone succeeds on a bridge without payments, with `[]`, so a
 * page simply shows no offers.
 */
export const payments = {
  onChanged: event('onPaymentsChanged'),
  connectStatus: request('connectStatus', noPayments),
  createAccount: request('connectCreateAccount', noPayments),
  accountLink: request('connectAccountLink', noPayments),
  dashboardLink: request('connectDashboardLink', noPayments),
  listOffers: request('coachingOffersList', empty([])),
  createOffer: request('coachingOfferCreate', noPayments),
  updateOffer: request('coachingOfferUpdate', noPayments),
  deleteOffer: request('coachingOfferDelete', noPayments),
  // No purchases would read as no income.
  listPurchases: request('coachingPurchasesList', noPayments),
  refundPurchase: request('coachingPurchaseRefund', noPayments),
};

const setCycleTracking = request('setCompanyCycleTracking');
const setDashboardTemplate = request('setCompanyDashboardTemplate');

export const companySettings = {
  get: request('getCompanySettings'),
  // The bridge member takes one object, so `('company', null)` goes out as `{ companyId:
  // 'company', enabled: null }`. Null is sent as it is and stays distinct from `false`.
  setCycleTracking: (companyId: string, enabled: boolean | null) =>
    setCycleTracking({ companyId, enabled }),
  // Null and an empty list of cards are different values here, and both are passed on unchanged.
  setDashboardTemplate: (companyId: string, cards: readonly DashboardCardSlot[] | null) =>
    setDashboardTemplate({ companyId, cards }),
  onChanged: event('onCompanySettingsChanged'),
};

export const auditTrail = {
  getPage: request('getAuditPage'),
  getContractChanges: request('getContractChanges'),
  pull: request('pullAuditTrail'),
};

/**
 * `isEnabled` falls back to a bare `false`, not to a response with `success`, so the flag reads as
 * off and must not go through `unwrap`.
 */
export const featureFlags = {
  getAll: request('getFeatureFlags'),
  isEnabled: request('isFeatureEnabled', false),
  refresh: request('refreshFeatureFlags'),
};

export const legal = {
  status: request('legalStatus'),
  history: request('legalHistory'),
  accept: request('legalAccept'),
  withdraw: request('legalWithdraw'),
  download: request('legalDownload'),
};
