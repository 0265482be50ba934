/*
 * Checks that the page stays quiet where the marketplace is switched off.
 */
import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { withCache } from '@/test/with-cache';
import { PaymentsPage } from './payments-page';

// Vitest hoists this above the imports, so the page already sees the replaced brand.
vi.mock('@shared/brand/brand-config', async (original) => ({
  ...(await original<object>()),
  BRAND_CONFIG: (await import('@shared/brand/brands')).BRANDS.tallowbrink,
}));

it('requests nothing in the flavour without a marketplace', () => {
  const { cache, wrapper } = withCache();
  render(<PaymentsPage />, { wrapper });
  screen.getByText(i18n.t('payments.unavailable'));
  // An empty cache proves that no query was even set up.
  expect(cache.getQueryCache().getAll()).toEqual([]);
});
