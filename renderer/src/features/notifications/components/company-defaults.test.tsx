/*
 * Slips a colleague's change in between editing and saving, and expects the saved preset to hold
 * both.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { withCache } from '@/test/with-cache';
import { CompanyDefaults } from './company-defaults';

it('leaves off what a colleague has switched off since', async () => {
  const keys = ['news', 'hints'];
  const catalog = keys.map((key) => ({ key, pref_key: key, text_key: key, status: 'live' }));
  const stored = { catalog, defaults: {}, system_defaults: { news: true, hints: true } };
  const update = vi.fn(async () => ok(stored));
  stubBridge({
    // Copies `stored` at each call, so a refetch sees what was assigned in the meantime.
    companyNotificationDefaults: async () => ok({ ...stored }),
    updateCompanyNotificationDefaults: update,
  });
  render(<CompanyDefaults />, withCache());
  await userEvent.click(await screen.findByRole('switch', { name: 'hints' }));
  stored.defaults = { news: false };
  await userEvent.click(screen.getByRole('button', { name: i18n.t('common.save') }));
  // The click turned `hints` off, the colleague `news`. Saving the screen's state would have
  // turned `news` on again.
  expect(update).toHaveBeenCalledWith({ defaults: { news: false, hints: false } });
});
