/*
 * Converts between typed prices, cents and displayed amounts, and builds an offer's public link.
 * Amounts are held as whole cents, and division happens only for display.
 */
import type { CoachingOfferInput } from '@shared/bridge/members/payments';
import { finiteOrNull } from '@shared/core/numbers';
import type { TFunction } from 'i18next';
import { enumLabel } from '@/lib/enum-label';
import { formatFixed, NO_VALUE } from '@/lib/format';

/**
 * 4990 and `eur` give “49,90 EUR”. Without a currency, `trim` removes the space left at the end.
 */
export const formatMoney = (cents: number | undefined, currency = ''): string =>
  cents === undefined
    ? NO_VALUE
    : `${formatFixed(cents / 100, 2)} ${currency.toUpperCase()}`.trim();

const HIGHEST_PRICE = 999_999.99;

/** The value of a number field in cents; null unless it is above zero and whole. */
export function parseCents(text: string): number | null {
  const amount = finiteOrNull(text);
  if (amount === null || amount <= 0 || amount > HIGHEST_PRICE) return null;
  const cents = Math.round(amount * 100);
  // Tolerates float error but no fraction of a cent: 19.99 * 100 is 1998.9999999999998 and passes
  // as 1999, while 1.234 is 0.4 away from 123.
  return Math.abs(cents - amount * 100) < 1e-6 ? cents : null;
}

export function priceLabel(t: TFunction, offer: Omit<CoachingOfferInput, 'title'>): string {
  const price = formatMoney(offer.price_amount, offer.currency);
  if (offer.service_kind !== 'subscription') return price;
  // `||` lets null and an empty interval alike fall back to the month.
  const interval = offer.interval || 'month';
  return t('payments.offers.perInterval', {
    price,
    interval: enumLabel(t, 'paymentInterval', interval, interval),
  });
}

export const shareLink = (storefrontUrl: string, offerId: string): string =>
  `${storefrontUrl.replace(/\/+$/, '')}/coaching/${offerId}`;
