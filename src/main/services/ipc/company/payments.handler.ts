/*
 * Reads go out as plain fetches, while writes and link requests run through paymentWrite, which
 * hands writeAndAnnounce a broadcast of onPaymentsChanged. Creating an offer and refunding a
 * purchase also go through sendOnce, which gets a key, the request and a lookup that searches the
 * server's own list for the outcome. All entries share one failure handler.
 */
import type {
  CoachingOfferInput,
  CoachingPurchase,
  SavedOffer,
} from '@shared/bridge/members/payments';
import { asRecord } from '@shared/core/guards';
import { failedResponse } from '@shared/core/ipc-response';
import { z } from 'zod';
import { broadcast } from '../../broadcast';
import { askToDelete, type Endpoint, fetchList, fetchRecord } from '../../sdk/call-endpoint';
import { isAccountContextChange } from '../../sdk/contracts-api-error';
import { hasValues, sendOnce } from '../../sdk/send-once';
import { writeAndAnnounce } from '../announce';
import { pathId, relayed } from '../arguments';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestContext, RequestTable } from '../request-table';
import { messageElse, relayFailure } from '../server-failure';

const CONNECT = '/api/v1/connect';
const OFFERS = '/api/v1/coaching/offers';
const PURCHASES = '/api/v1/coaching/purchases';

const offer = relayed<CoachingOfferInput>();

const serverFailure = relayFailure('payments', messageElse('Server returned'));

/**
 * The account change is tested first, so it is reported as a changed identity and not as an answer
 * of the server.
 */
const failure = (error: unknown, label: string) =>
  isAccountContextChange(error)
    ? failedResponse(error, 'Identity changed')
    : serverFailure(error, label);

/**
 * The whole body is part of the key, so two offers that differ in one value are two separate
 * sends. The lookup returns a listed offer that has the values of this body, or undefined if there
 * is none.
 */
const createOffer = (body: CoachingOfferInput) =>
  sendOnce(
    ['offer', body],
    () => fetchRecord<SavedOffer>(`POST ${OFFERS}`, { body }),
    async () => (await fetchList<SavedOffer>(`GET ${OFFERS}`)).find(hasValues(body)),
  );

/** A second refund would be refused as if the first had failed. */
const refund = (id: string) =>
  sendOnce(
    ['refund', id],
    () =>
      fetchRecord<Pick<CoachingPurchase, 'status'>>(`POST ${PURCHASES}/:id/refund`, {
        params: { id },
      }),
    async () =>
      (await fetchList<CoachingPurchase>(`GET ${PURCHASES}`)).find(
        (purchase) => purchase.id === id && purchase.status === 'refunded',
      ),
  );

/** One whose response was lost is simply never opened. */
const newLink = (endpoint: Endpoint) =>
  fetchRecord<{ readonly url: string }>(endpoint, { mayRepeat: true });

/**
 * The write is handed over as a function, not as a running promise, so writeAndAnnounce controls
 * when it starts.
 */
const paymentWrite = <T>(context: RequestContext, write: () => Promise<T>) =>
  writeAndAnnounce(context, write, (change) => broadcast('onPaymentsChanged', change));

/** The coach's payment account, offers and purchases. All of it lives on the server. */
export class PaymentsIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    connectStatus: {
      label: 'Load payment account',
      run: () => fetchRecord(`GET ${CONNECT}/status`),
      failure,
    },
    connectCreateAccount: {
      label: 'Create payment account',
      run: (_, context) => paymentWrite(context, () => fetchRecord(`POST ${CONNECT}/account`)),
      failure,
    },
    connectAccountLink: {
      label: 'Open onboarding',
      // Asking for a link counts as a write here too, although only a URL comes back.
      run: (_, context) => paymentWrite(context, () => newLink(`POST ${CONNECT}/account-link`)),
      failure,
    },
    connectDashboardLink: {
      label: 'Open payment dashboard',
      run: (_, context) => paymentWrite(context, () => newLink(`POST ${CONNECT}/dashboard-link`)),
      failure,
    },
    coachingOffersList: { label: 'List offers', run: () => fetchList(`GET ${OFFERS}`), failure },
    coachingOfferCreate: {
      label: 'Create offer',
      args: z.tuple([offer]),
      run: ([body], context) => paymentWrite(context, () => createOffer(body)),
      failure,
    },
    coachingOfferUpdate: {
      label: 'Save offer',
      args: z.tuple([pathId, offer]),
      // This goes straight to fetchRecord without a sendOnce key. A PUT is idempotent in HTTP: the
      // same body sent twice leaves the same offer.
      run: ([id, body], context) =>
        paymentWrite(context, () => fetchRecord(`PUT ${OFFERS}/:id`, { params: { id }, body })),
      failure,
    },
    coachingOfferDelete: {
      label: 'Delete offer',
      args: z.tuple([pathId]),
      run: async ([id], context) => {
        const remove = () => askToDelete(`DELETE ${OFFERS}/:id`, { id });
        // Only an explicit deleted: false counts as not deleted. An answer without the field gives
        // true, because undefined !== false.
        return { deleted: asRecord(await paymentWrite(context, remove)).deleted !== false };
      },
      failure,
    },
    coachingPurchasesList: {
      label: 'List purchases',
      run: () => fetchList(`GET ${PURCHASES}`),
      failure,
    },
    coachingPurchaseRefund: {
      label: 'Refund purchase',
      args: z.tuple([pathId]),
      // The lookup behind this needs both the id and the status refunded. By id alone, a purchase
      // that was never refunded would pass for a finished refund.
      run: ([id], context) => paymentWrite(context, () => refund(id)),
      failure,
    },
  };
}
