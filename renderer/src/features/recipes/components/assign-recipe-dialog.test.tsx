/*
 * Checks that the dialog tells a client without a contract apart from a lookup that failed. Each
 * case stubs the contract reply, picks a client and looks at the message that follows.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { beforeAll, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { AssignRecipeDialog } from './assign-recipe-dialog';

// Replaces the picker with one button, so that a single click chooses the client 'kim'.
vi.mock('@/components/library/client-picker', () => ({
  ClientPicker: ({ onChange }: { onChange: (id: string) => void }) => (
    <button type="button" onClick={() => onChange('kim')}>
      Kim
    </button>
  ),
}));

signedIn();
beforeAll(() => showLanguage('en'));

it.each([
  ['has none', ok([]), true],
  ['could not be asked for', { success: false, error: 'No', status: 400 }, false],
])('says that a client has no contract only if the client %s', async (_, reply, hasNone) => {
  stubBridge({ getClientContracts: async () => reply });
  render(
    <AssignRecipeDialog
      recipeName="Soup"
      disabled={false}
      canSubmit={() => true}
      buildPayload={vi.fn()}
      onClose={() => {}}
    />,
    withCache(),
  );
  fireEvent.click(screen.getByText('Kim'));
  // Waiting for the message of the case first means that the count below is taken after the reply
  // has arrived, not while it is loading.
  await screen.findByText(hasNone ? /contract/ : 'Try again');
  expect(screen.queryAllByText(/contract/)).toHaveLength(hasNone ? 1 : 0);
});
