/*
 * Checks that preloading fills the cache for the client list, so that the page draws its rows at
 * once and sends no second request.
 */
import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ClientListPage } from '@/features/clients/pages/client-list-page';
import { screenTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { preloadShownScreen } from './preload-shown-screen';

signedIn();

it('reads the clients before the list of them is drawn, and only then', async () => {
  const aylin = { id: 'a', firstName: 'Aylin', lastName: 'Krämer', trainers: [], isMine: true };
  const getClientRoster = vi.fn(async () => ok({ items: [aylin], total: 1, myTotal: 1 }));
  stubBridge({ getClientRoster });
  // Has to precede the preload, which picks its query by the active tab.
  openTab(screenTab('client-list', 'nav.clients'));
  const page = withCache();
  await preloadShownScreen(page.cache);
  render(<ClientListPage />, page);
  // `getByTitle` does not wait: a name missing from the first render fails the test.
  screen.getByTitle('Aylin Krämer');
  expect(getClientRoster).toHaveBeenCalledOnce();
});
