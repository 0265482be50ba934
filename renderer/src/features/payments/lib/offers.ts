import type { CoachingOfferInput } from '@shared/bridge/members/payments';
import type { TFunction } from 'i18next';
import { enumLabel } from '@/lib/enum-label';
import { formatFixed, NO_VALUE } from '@/lib/format';

export const formatMoney = (cents: number | undefined, currency = ''): string =>
  cents === undefined
    ? NO_VALUE
    : `${formatFixed(cents / 100, 2)} ${currency.toUpperCase()}`.trim();

/** An amount as it is typed, with a comma or a point; null unless it is above zero. */
export function parseCents(text: string): number | null {
  if (!/^\d{1,6}([.,]\d{1,2})?$/.test(text.trim())) return null;
  return Math.round(Number(text.replace(',', '.')) * 100) || null;
}

export function priceLabel(t: TFunction, offer: Omit<CoachingOfferInput, 'title'>): string {
  const price = formatMoney(offer.price_amount, offer.currency);
  if (offer.service_kind !== 'subscription') return price;
  const interval = offer.interval || 'month';
  return t('payments.offers.perInterval', {
    price,
    interval: enumLabel(t, 'paymentInterval', interval, interval),
  });
}

export const shareLink = (storefrontUrl: string, offerId: string): string =>
  `${storefrontUrl.replace(/\/+$/, '')}/coaching/${offerId}`;
