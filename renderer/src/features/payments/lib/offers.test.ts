/*
 * Pins down the price and link helpers at their edges.
 */
import { expect, it } from 'vitest';
import { i18n } from '@/i18n';
import { parseCents, priceLabel, shareLink } from './offers';

it.each([
  ['19.99', 1999],
  ['1.1', 110],
  ['1.234', null],
  ['0', null],
  ['-5', null],
  ['', null],
])('parses "%s" as %s cents', (text, cents) => {
  expect(parseCents(text)).toBe(cents);
});

it('bills a subscription without an interval by the month', () => {
  const offer = { service_kind: 'subscription', price_amount: 4990, currency: 'eur' };
  expect(priceLabel(i18n.getFixedT('en'), offer)).toBe('49,90 EUR per month');
});

// Two trailing slashes show that all are cut.
it('joins a link with one slash', () => {
  expect(shareLink('https://shop.example//', 'a')).toBe('https://shop.example/coaching/a');
});
