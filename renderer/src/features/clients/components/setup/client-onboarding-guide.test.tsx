/*
 * Tests the onboarding guide for two things that depend on the contract: that its completed state
 * belongs to one contract and not to the client, and that the proposed first day is not in the
 * past.
 */
import { addDays } from '@shared/days/civil-day';
import { todayLocalKey } from '@shared/text/format-date';
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ClientOnboardingGuide } from './client-onboarding-guide';

signedIn();

/**
 * Replaces the bridge and the api with empty answers before giving back the element. The client
 * stays the same in every call, so the tests vary the contract's id and start day.
 */
function guideOf(id: string, start_date?: string) {
  stubBridge({ getClientContracts: async () => ok([]) });
  const getPageAdvanced = async () => ok({ items: [], total: 0 });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  return (
    <ClientOnboardingGuide
      clientId="mia"
      contract={{ id, status: 'pending', start_date }}
      panelIds={['information']}
      canDecide
      isNew
      onOpen={vi.fn()}
    />
  );
}

it('begins anew for a client who comes back', async () => {
  const { rerender } = render(guideOf('first'), withCache());
  const finish = await screen.findByRole('button', { name: i18n.t('clients.onboarding.finish') });
  await vi.waitFor(() => expect(finish).toBeEnabled());
  fireEvent.click(finish);
  const completed = () => screen.queryByText(i18n.t('clients.onboarding.completed'));
  expect(completed()).toBeVisible();
  // The same client with another contract id: the completed text must go, although the guide is
  // rendered again in the same place.
  rerender(guideOf('second'));
  expect(completed()).toBeNull();
});

// Offsets in days from today. A contract that began three days ago proposes today (-3 gives 0),
// and one that begins in three days keeps its own day (3 gives 3).
it.each([
  ['an earlier day', -3, 0],
  ['a later day', 3, 3],
])('of a contract from %s, proposes no first day that has passed', async (_, begins, proposed) => {
  const today = todayLocalKey();
  render(guideOf(`from ${begins}`, addDays(today, begins)), withCache());
  const firstDay = await screen.findByLabelText(i18n.t('clients.onboarding.firstDay'));
  expect(firstDay).toHaveValue(addDays(today, proposed));
});
