/*
 * Links a page to the payment account, the coaching offers and their purchases. Account setup goes
 * through links that the page receives as addresses, and `connectStatus` tells whether it is
 * complete. Offers are created, updated and deleted by id, purchases can be listed and refunded,
 * and `onPaymentsChanged` reports changes to either.
 */
import type { CompanyChange } from '../company-change';
import { event, request } from '../member';

/**
 * Creating or updating returns no title or price, so a page that shows those must keep its input
 * or list the offers again.
 */
export interface SavedOffer {
  readonly id: string;
  readonly status: string;
}

interface Link {
  readonly url: string;
}

/**
 * Used for creating and for updating alike. An update therefore has to carry title, kind, price
 * and currency even when only the status changes. A price of 49.00 euros is a `price_amount` of
 * 4900.
 */
export interface CoachingOfferInput {
  readonly title: string;
  /** A `subscription` is priced per interval. */
  readonly service_kind: string;
  /** In cents. */
  readonly price_amount: number;
  readonly currency: string;
  readonly interval?: string | null;
  readonly status?: 'draft' | 'published' | 'archived';
}

/**
 * Extends the input, so a listed offer can be edited and passed back to `coachingOfferUpdate`,
 * with its id as the separate first argument.
 */
export interface CoachingOffer extends CoachingOfferInput {
  readonly id: string;
}

/**
 * Only `id` and `status` are certain. A missing `amount` is unknown, not zero, and should not be
 * shown or summed as 0.
 */
export interface CoachingPurchase {
  readonly id: string;
  /** `succeeded`, `failed`, `refunded` and others. */
  readonly status: string;
  readonly offer_title?: string;
  readonly buyer_name?: string;
  /** In cents. */
  readonly amount?: number;
  readonly currency?: string;
  readonly created_at?: string;
}

/** The payment account, offers and purchases. */
export const paymentMembers = {
  connectStatus: request<[], { readonly onboarded: boolean }>('payments:connectStatus'),
  connectCreateAccount: request<
    [],
    { readonly stripe_account_id: string; readonly charges_enabled: boolean }
  >('payments:createAccount'),
  connectAccountLink: request<[], Link>('payments:accountLink'),
  connectDashboardLink: request<[], Link>('payments:dashboardLink'),
  coachingOffersList: request<[], readonly CoachingOffer[]>('payments:listOffers'),
  coachingOfferCreate: request<[offer: CoachingOfferInput], SavedOffer>('payments:createOffer'),
  coachingOfferUpdate: request<[offerId: string, offer: CoachingOfferInput], SavedOffer>(
    'payments:updateOffer',
  ),
  coachingOfferDelete: request<[offerId: string], { readonly deleted: boolean }>(
    'payments:deleteOffer',
  ),
  coachingPurchasesList: request<[], readonly CoachingPurchase[]>('payments:listPurchases'),
  coachingPurchaseRefund: request<[purchaseId: string], { readonly status: string }>(
    'payments:refundPurchase',
  ),
  onPaymentsChanged: event<CompanyChange>('payments:changed'),
};
