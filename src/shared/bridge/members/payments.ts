import type { CompanyChange } from '../company-change';
import { event, request } from '../member';

interface SavedOffer {
  readonly id: string;
  readonly status: string;
}

interface Link {
  readonly url: string;
}

/** The payment account, offers and purchases. */
export const paymentMembers = {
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
};
