/*
 * Checks that text typed into the milestone form isn't lost when its goal vanishes from a
 * refetched list. The panel runs against a stubbed API, and the test follows the text into the
 * unsaved words store.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { useUnsavedWords } from '@/stores/unsaved-words';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ClientGoalsPanel } from '../../panels/client-goals-panel';

signedIn();

it('gives a half typed milestone back once a colleague has deleted its goal', async () => {
  // The stub looks names up here on each call, so replacing an array changes what the next fetch
  // returns.
  const stored: Record<string, object[]> = {
    clientGoals: [{ id: 'goal', user_id: 'kim', title: 'Run 10 km' }],
  };
  stubBridge({ getClientContracts: async () => ok([]) });
  const entity = (name: string) => ({
    async getPageAdvanced() {
      const items = stored[name] ?? [];
      return ok({ items, total: items.length });
    },
  });
  vi.stubGlobal('api', { entity });
  const { cache, wrapper } = withCache();
  render(<ClientGoalsPanel clientId="kim" />, { wrapper });
  fireEvent.click(
    await screen.findByRole('button', { name: i18n.t('clients.goals.addMilestone') }),
  );
  const field = screen.getByRole('textbox');
  fireEvent.change(field, { target: { value: 'Five in half an hour' } });

  stored.clientGoals = [];
  await act(() => cache.invalidateQueries());
  // The field leaving the page proves the form has unmounted, which is what triggers the offer
  // checked next.
  await waitFor(() => expect(field).not.toBeInTheDocument());
  expect([...useUnsavedWords.getState().keys()]).toEqual(['Five in half an hour']);
});
