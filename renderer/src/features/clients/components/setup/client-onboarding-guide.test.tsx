import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ClientOnboardingGuide } from './client-onboarding-guide';

signedIn();

it('begins anew for a client who comes back', async () => {
  stubBridge({ getClientContracts: async () => ok([]) });
  const getPageAdvanced = async () => ok({ items: [], total: 0 });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  const guideOf = (id: string) => (
    <ClientOnboardingGuide
      clientId="mia"
      contract={{ id, status: 'pending' }}
      panelIds={['information']}
      canDecide
      onOpen={vi.fn()}
    />
  );
  const { rerender } = render(guideOf('first'), withCache());
  const finish = await screen.findByRole('button', { name: i18n.t('clients.onboarding.finish') });
  await vi.waitFor(() => expect(finish).toBeEnabled());
  fireEvent.click(finish);
  const completed = () => screen.queryByText(i18n.t('clients.onboarding.completed'));
  expect(completed()).toBeVisible();
  rerender(guideOf('second'));
  expect(completed()).toBeNull();
});
