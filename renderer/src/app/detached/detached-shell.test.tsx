/*
 * Renders the page of a popped-out window with a help tab and checks two things that must work
 * without the main window's frame: following the connection, and keeping an AI conversation while
 * its pane is hidden. Bridge answers are scripted, so the tests decide when an outage ends or a
 * reply arrives.
 */
import { AI_AVAILABILITY } from '@shared/ai/availability';
import { act, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import { i18n } from '@/i18n';
import { useSyncStore } from '@/stores/sync-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { DetachedShell } from './detached-shell';

signedIn();
// The buttons and fields below are found by their English names.
beforeAll(() => i18n.changeLanguage('en'));

const HELP = {
  isDetached: true,
  tabId: 'help',
  tabType: 'help',
  tabParams: {},
  title: 'Help',
} as const;

it('notices an outage and its end, for which pictures that failed to load wait', async () => {
  const checkConnectivity = vi.fn(async () => ok(true));
  // Only the first check reports an outage. Later ones fall back to `true`, so the focus event
  // below can bring the window online again.
  checkConnectivity.mockResolvedValueOnce(ok(false));
  stubBridge({ checkConnectivity });
  render(<DetachedShell mode={HELP} />, withCache());
  await waitFor(() => expect(useSyncStore.getState().isOnline).toBe(false));
  window.dispatchEvent(new Event('focus'));
  await waitFor(() => expect(useSyncStore.getState().isOnline).toBe(true));
});

it('goes on with a question to the AI while its pane is hidden', async () => {
  Object.assign(AI_AVAILABILITY, { chat: true });
  // The availability object is shared and changed in place, so it has to be set back for other
  // tests.
  onTestFinished(() => void Object.assign(AI_AVAILABILITY, { chat: false }));
  let reply = (_: unknown) => {};
  const chat = {
    status: async () => ok({ enabled: true, status: 'ready' }),
    context: async () => ok({ id: 'context' }),
    // Stays pending until `reply` is called, which leaves time to hide the pane while the question
    // is open.
    send: () => new Promise((resolve) => (reply = resolve)),
    cancel: async () => ok(undefined),
    account: async () => ok({ accountEnabled: true, canManage: false, budgetMicroEur: 0 }),
  };
  stubBridge({ ai: { chat, onAiChatInvalidated: () => () => {} } });
  render(<DetachedShell mode={HELP} />, withCache());
  const toggle = screen.getByRole('button', { name: 'Show or hide the AI chat' });
  await userEvent.click(toggle);
  await userEvent.type(
    await screen.findByRole('textbox', { name: 'Instruction for the AI' }),
    'Why?{Enter}',
  );
  await userEvent.click(toggle);
  // Arrives while the pane is hidden; if hiding it discarded the conversation, the answer would be
  // lost.
  await act(async () => reply(ok({ text: 'Because.', usage: null, proposalIds: [] })));
  await userEvent.click(toggle);
  expect(screen.getByRole('log')).toHaveTextContent('Because.');
});
