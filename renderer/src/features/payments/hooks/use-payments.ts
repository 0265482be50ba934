/*
 * Connects the payment screens to the server through the IPC bridge. Reads are cached under the
 * `payments` keys, and writes invalidate the list that they change, which makes it load again.
 * What changes outside the app is found by polling and on window focus.
 */
import type { CoachingOffer, CoachingOfferInput } from '@shared/bridge/members/payments';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { showErrorToast } from '@/lib/feedback';
import { ipc, unwrap } from '@/lib/ipc';
import { openExternal } from '@/lib/open-external';
import { queryKeys } from '@/lib/query/keys';

const keys = queryKeys.payments;
const POLL_MS = 15_000;
/**
 * Shared by all offer writes, so that each refreshes the same list.
 */
const OFFERS = { invalidate: [keys.offers()] };
/**
 * Both mutations that fetch a link open it in the same way, and only after success.
 */
const OPENS_LINK = { onSuccess: ({ url }: { url: string }) => openExternal(url) };

/** The user finishes the onboarding in the browser, which only polling can notice. */
export const useConnectStatus = () =>
  useIpcQuery(keys.status(), () => ipc.payments.connectStatus(), {
    // Asks every 15 seconds, also while there is no data yet, and stops once the account is
    // onboarded.
    refetchInterval: ({ state }) => (state.data?.onboarded ? false : POLL_MS),
    // `'always'` refetches even data that still counts as fresh, so returning from the browser
    // shows the result at once.
    refetchOnWindowFocus: ({ state }) => !state.data?.onboarded && 'always',
    meta: { background: true },
  });

export const useConnectAccount = () =>
  useIpcMutation(async () => {
    // Its failure is the cause; the link would only be refused for lack of an account.
    unwrap(await ipc.payments.createAccount());
    return ipc.payments.accountLink();
  }, OPENS_LINK);

export const useOpenPaymentDashboard = () =>
  useIpcMutation(() => ipc.payments.dashboardLink(), OPENS_LINK);

export const useOffers = () => useIpcQuery(keys.offers(), () => ipc.payments.listOffers());

export const useCreateOffer = () =>
  useIpcMutation((offer: CoachingOfferInput) => ipc.payments.createOffer(offer), OFFERS);

export function useOfferWrites() {
  /** The server replaces the whole offer, and announces no colleague's new price. */
  const setStatus = useIpcMutation(async ({ id, status }: Pick<CoachingOffer, 'id' | 'status'>) => {
    // Read anew instead of taken from the cache: if the list shows 9900 and the server holds
    // 14,900, the update must send 14,900 back.
    const latest = unwrap(await ipc.payments.listOffers()).find((offer) => offer.id === id);
    if (!latest) throw Object.assign(new Error('No such offer'), { status: 404 });
    // The id is passed separately, and the new status overrides the one just read.
    const { id: _, ...offer } = latest;
    return ipc.payments.updateOffer(id, { ...offer, status });
  }, OFFERS);
  const remove = useIpcMutation((id: string) => ipc.payments.deleteOffer(id), {
    ...OFFERS,
    // A call can succeed and still report `deleted: false`; without this check, the row would stay
    // with no explanation.
    onSuccess: ({ deleted }) => deleted || showErrorToast(new Error('The offer is still there')),
  });
  return {
    setStatus: setStatus.mutate,
    remove: remove.mutate,
    isBusy: setStatus.isPending || remove.isPending,
  };
}

/** Clients buy and pay on the server, which announces neither. */
export const usePurchases = () =>
  useIpcQuery(keys.purchases(), () => ipc.payments.listPurchases(), {
    refetchInterval: 4 * POLL_MS,
    refetchOnWindowFocus: true,
    meta: { background: true },
  });

/**
 * Reloads the purchases, so the row gets its new status without waiting for the minute's poll.
 */
export const useRefundPurchase = () =>
  useIpcMutation((id: string) => ipc.payments.refundPurchase(id), {
    invalidate: [keys.purchases()],
  });
