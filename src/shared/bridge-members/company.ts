/*
 * Lists the calls with which a company's pages handle invitations, intake links and submissions,
 * payments, settings and feature flags. Invitations, payments and company settings each have an
 * event that carries a CompanyChange; it holds no new data, so a page follows it with another
 * read. The intake entries have no such event, and their unread count is a request of its own. The
 * settings calls name the company in their arguments, whereas the invitation and payment calls do
 * not. Where a setting accepts null besides its value, as enabled and cards do, null is a third
 * state and must not be folded into false or an empty list.
 */
import type { CompanyChange } from './clients';
import { bareRequest, event, request } from './member';

/**
 * Comes back from revokeInvitation under the key updated, so the caller reads updated.status and
 * not status.
 */
export interface InvitationStatus {
  readonly id: string;
  /**
   * A plain string: the compiler does not catch a comparison with a misspelt status.
   */
  readonly status: string;
}

/**
 * What the invited user sees before answering. Its id is the argument of acceptInvitation, whose
 * reply adds company_id, which is not declared here.
 */
export interface PendingInvitation {
  readonly id: string;
  readonly company_name: string;
  /**
   * The reply to acceptInvitation calls its field role, so code that handles both has to map the
   * names.
   */
  readonly invited_role: string;
  /**
   * May be absent, so a page has to do without the message.
   */
  readonly invitation_message?: string;
}

/**
 * Creating and updating an offer answer with these two fields only, not with the offer itself.
 * After a create, the id is what a later update or delete takes as offerId; the whole offers come
 * from coachingOffersList.
 */
interface SavedOffer {
  readonly id: string;
  readonly status: string;
}

/**
 * Answer of both payment links. The address sits in an object, so callers read url from it.
 */
interface Link {
  readonly url: string;
}

/** Invitations, public intake, payments, settings of the company and feature flags. */
export const companyMembers = {
  createInvitation: request<[input: unknown], unknown>('invitations:create'),
  sendInvitation: request<[invitationId: string], unknown>('invitations:send'),
  getInvitationSendStats: request<[invitationIds: readonly string[]], Record<string, unknown>>(
    'invitations:sendStats',
  ),
  listInvitations: request<[], readonly unknown[]>('invitations:list'),
  listPendingInvitations: request<[], readonly PendingInvitation[]>('invitations:listPending'),
  revokeInvitation: request<[invitationId: string], { readonly updated: InvitationStatus }>(
    'invitations:revoke',
  ),
  acceptInvitation: request<
    [invitationId: string],
    { readonly company_id: string; readonly company_name: string; readonly role: string }
  >('invitations:accept'),
  onInvitationsChanged: event<CompanyChange>('invitations:changed'),

  intakeListLinks: request<[surveyId?: string], readonly unknown[]>('intake:links:list'),
  intakeCreateLink: request<[input: unknown], unknown>('intake:links:create'),
  intakeUpdateLink: request<[linkId: string, changes: unknown], unknown>('intake:links:update'),
  intakeDeleteLink: request<[linkId: string]>('intake:links:delete'),
  intakeLinkQr: request<[linkId: string, size?: number], { readonly dataUrl: string }>(
    'intake:links:qr',
  ),
  intakeSaveLinkQr: request<[linkId: string, fileName: string, size?: number], boolean>(
    'intake:links:saveQr',
  ),
  intakeListSubmissions: request<[query?: unknown], unknown>('intake:submissions:list'),
  intakeGetSubmission: request<[submissionId: string], unknown>('intake:submissions:get'),
  intakeAdoptSubmission: request<[submissionId: string, input: unknown], unknown>(
    'intake:submissions:adopt',
  ),
  intakeRejectSubmission: request<[submissionId: string], unknown>('intake:submissions:reject'),
  intakeUnreadCount: request<[], { readonly count: number }>('intake:submissions:unreadCount'),
  intakeGetSettings: request<[], unknown>('intake:settings:get'),
  intakeUpdateSettings: request<[changes: unknown], unknown>('intake:settings:update'),

  connectStatus: request<[], unknown>('payments:connectStatus'),
  connectCreateAccount: request<
    [],
    { readonly stripe_account_id: string; readonly charges_enabled: boolean }
  >('payments:createAccount'),
  connectAccountLink: request<[], Link>('payments:accountLink'),
  connectDashboardLink: request<[], Link>('payments:dashboardLink'),
  coachingOffersList: request<[], readonly unknown[]>('payments:listOffers'),
  coachingOfferCreate: request<[offer: unknown], SavedOffer>('payments:createOffer'),
  coachingOfferUpdate: request<[offerId: string, offer: unknown], SavedOffer>(
    'payments:updateOffer',
  ),
  coachingOfferDelete: request<[offerId: string], { readonly deleted: boolean }>(
    'payments:deleteOffer',
  ),
  coachingPurchasesList: request<[], readonly unknown[]>('payments:listPurchases'),
  coachingPurchaseRefund: request<[purchaseId: string], { readonly status: string }>(
    'payments:refundPurchase',
  ),
  onPaymentsChanged: event<CompanyChange>('payments:changed'),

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

  getFeatureFlags: request<[], Readonly<Record<string, boolean>>>('featureFlags:getAll'),
  isFeatureEnabled: bareRequest<[flag: string], boolean>('featureFlags:isEnabled'),
  refreshFeatureFlags: request<[], Readonly<Record<string, boolean>>>('featureFlags:refresh'),
};
