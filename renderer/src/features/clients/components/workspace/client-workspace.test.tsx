/*
 * Renders the whole client workspace against a stubbed bridge and checks two things: when its
 * panels appear, and which steps its setup guide lists. The first test holds back the activity
 * feed by hand to look at the state in between. The second turns one client feature off and looks
 * for the steps by their text.
 */
import { act, render, screen, waitFor } from '@testing-library/react';
import { Activity } from 'react';
import { beforeAll, expect, it, vi } from 'vitest';
// Loaded with the test: on demand it may take longer than an assertion waits.
import '@/features/cockpit/components/client-cockpit';
import { showLanguage } from '@/i18n';
import { afterPaint } from '@/lib/after-paint';
import { type DrawingAhead, DrawnAhead } from '@/lib/tabs/drawn-ahead';
import { useAuthStore } from '@/stores/auth-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ClientWorkspace } from './client-workspace';

signedIn();
beforeAll(() => showLanguage('en'));

// The page is first rendered hidden, as one drawn ahead, then shown. Panels may be in the DOM by
// then, but they have to keep their hidden attribute until the feed has answered.
it('shows the panels only after the cockpit, which would push them down', async () => {
  // A promise runs its executor at once, so release is already the real resolve function before
  // the bridge is stubbed. Until it is called, clientActivityList stays pending.
  let release = () => {};
  const feed = new Promise<void>((resolve) => {
    release = resolve;
  });
  stubBridge({
    getClientContracts: async () => ({ success: true, data: [{ id: 'k', status: 'active' }] }),
    async clientActivityList() {
      await feed;
      return { success: true, data: { rows: [], nextCursor: null } };
    },
  });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // Clicked while it was still being drawn ahead.
  const page = (drawing: DrawingAhead | null) => (
    <Activity mode={drawing ? 'hidden' : 'visible'}>
      <DrawnAhead value={drawing}>
        <ClientWorkspace client={{ id: 'kim' }} />
      </DrawnAhead>
    </Activity>
  );
  const { container, rerender } = render(page('anticipation'), withCache());
  rerender(page(null));
  // Counts only the panels without the hidden attribute; the plain selector below finds them
  // either way.
  const shownPanels = () => container.querySelectorAll('[data-client-panel]:not([hidden])');
  // Without this wait, the count of zero further down would also pass while no panel had been
  // rendered at all.
  await waitFor(() => expect(container.querySelector('[data-client-panel]')).not.toBeNull());
  // Lets whatever is put off until after the paint run first, so that panels shown too early would
  // be caught.
  await act(() => new Promise<void>((painted) => void afterPaint(painted)));
  expect(shownPanels()).toHaveLength(0);

  release();
  await waitFor(() => expect(shownPanels()).not.toHaveLength(0));
  screen.getByRole('region', { name: 'Activity feed' });
});

it("asks for no plan of a feature that the client's app doesn't show", async () => {
  useAuthStore.getState().setAuth({ ...ACCOUNT, role: 'owner' });
  stubBridge({
    getClientContracts: async () => ok([{ id: 'k', status: 'pending' }]),
    getClientFeatureSettings: async () => ok({ nutrition: false, workout: true }),
  });
  // Answers every entity page read with no rows, so the client has no plans yet and the guide has
  // steps to list.
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced: async () => ok({ items: [] }) }) });
  render(<ClientWorkspace client={{ id: 'kim' }} />, withCache());
  const stepOf = (name: string) =>
    screen.queryAllByRole('listitem').find(({ textContent }) => textContent?.startsWith(name));
  // The workout step has to come first: once it is there, the guide has been drawn, and the
  // missing nutrition step means something. Checked at once, its absence would prove nothing.
  await waitFor(() => expect(stepOf('Workout plan')).toBeDefined());
  expect(stepOf('Nutrition plan')).toBeUndefined();
});
