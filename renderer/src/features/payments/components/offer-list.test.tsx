/*
 * Checks that publishing sends the offer as the server holds it now, not as the list showed it.
 * The stubbed bridge changes the price between two reads to stand for a colleague's edit.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { withCache } from '@/test/with-cache';
import { OfferList } from './offer-list';

it('publishes an offer at the price that a colleague has set since', async () => {
  const offer = { id: 'a', title: 'Plan', service_kind: 'package', currency: 'eur' };
  // The list takes 9900 on its first read; the read just before the update gets 14,900.
  const prices = [9900, 14_900];
  const update = vi.fn(async () => ok({}));
  stubBridge({
    coachingOffersList: async () => ok([{ ...offer, price_amount: prices.shift() ?? 14_900 }]),
    coachingOfferUpdate: update,
  });
  render(<OfferList />, withCache());
  await userEvent.click(
    await screen.findByRole('button', { name: i18n.t('payments.offers.publish') }),
  );
  // The id travels as its own argument, so the expected body must not contain it.
  const { id, ...stored } = offer;
  expect(update).toHaveBeenCalledWith(id, {
    ...stored,
    price_amount: 14_900,
    status: 'published',
  });
});
