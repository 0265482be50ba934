/*
 * Renders the chat panel against a stubbed bridge whose replies the test releases by hand, so that
 * it can interrupt a turn halfway. `openPanel` leaves a draft for Anna in place and returns the
 * mocks with helpers that change the view, invalidate the context or answer the oldest open turn.
 * The tests then check the shared chat store and the visible log, mostly for what must not survive
 * an interruption.
 */
import { AI_AVAILABILITY } from '@shared/ai/availability';
import type { AiChatView } from '@shared/ai/chat-view';
import { act, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeAll, expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { resetConsentedReads } from '@/lib/query/consent-reset';
import { createQueryClient } from '@/lib/query/query-client';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { useAiChatStore } from '../lib/chat-store';
import { AiConnectionsPage } from '../pages/ai-connections-page';
import { AiChatPanel } from './ai-chat-panel';

signedIn();
beforeAll(() => i18n.changeLanguage('en'));
// The switches are one shared object, and the last tests rely on the chat being off.
afterEach(() => void Object.assign(AI_AVAILABILITY, { chat: false }));

/**
 * The client id doubles as the tab id, so every client gets a thread of its own.
 */
const viewOf = (clientId: string, details?: Partial<AiChatView>): AiChatView => ({
  tabId: clientId,
  kind: 'client',
  clientId,
  dirty: false,
  ...details,
});
const input = () => screen.getByRole('textbox', { name: 'Instruction for the AI' });
const press = (name: string) => userEvent.click(screen.getByRole('button', { name }));

/**
 * Goes through the real consent reset, not the store, so the link between the two is tested as
 * well.
 */
const withdrawConsent = (user_id: string) =>
  act(() => {
    // An update that sets `revoked_at` is what counts as a withdrawal.
    const updates = [{ user_id, revoked_at: '2026-03-02T00:00:00Z' }];
    resetConsentedReads(createQueryClient(), { inserts: [], updates, deletes: [] });
  });

/**
 * Any reason but `ready` makes the chat report `not_configured`, with the reason passed along.
 */
async function openPanel(reason = 'ready') {
  Object.assign(AI_AVAILABILITY, { chat: true });
  // Holds the resolver of each turn that was sent and not yet answered, the oldest first.
  const replies: ((response: unknown) => void)[] = [];
  let invalidate = () => {};
  // Numbers the contexts, so a test can tell whether a turn used a fresh one or the one from
  // before.
  let bindings = 0;
  // Budgets are in millionths of a euro, so `5e6` is 5 euros.
  const account = { accountEnabled: true, canManage: true, budgetMicroEur: 5e6, reason };
  const chat = {
    status: async () => ok({ status: reason === 'ready' ? reason : 'not_configured', reason }),
    context: vi.fn(async () => ok({ id: `context-${++bindings}` })),
    send: vi.fn(() => new Promise((resolve) => replies.push(resolve))),
    cancel: vi.fn(async () => ok(undefined)),
    account: async () => ok(account),
    configure: vi.fn(async () => ok(account)),
  };
  // Keeps the panel's listener, so that a test can play the event from the main process.
  const onAiChatInvalidated = (listener: () => void) => {
    invalidate = listener;
    return () => {};
  };
  stubBridge({ ai: { chat, onAiChatInvalidated } });
  const { rerender } = render(<AiChatPanel view={viewOf('anna')} />, withCache());
  // The account section appears once its query has answered; typing earlier could meet a panel
  // that isn't ready.
  await screen.findByText('Account and budget');
  await userEvent.type(input(), 'Anna only');
  return {
    chat,
    show: (...view: Parameters<typeof viewOf>) => rerender(<AiChatPanel view={viewOf(...view)} />),
    invalidate: () => act(() => invalidate()),
    // Answers the oldest open turn, and does nothing if there is none.
    respond: (response: unknown = ok({ text: 'The answer', usage: null, proposalIds: [] })) =>
      act(async () => replies.shift()?.(response)),
  };
}

type Panel = Awaited<ReturnType<typeof openPanel>>;

// Each row interrupts a turn that is under way and lists the drafts that remain. A new grant
// removes the whole thread, draft included; the other three keep what the trainer typed.
it.each<[string, (panel: Panel) => unknown, string[]]>([
  ['a cancel', () => press('Cancel'), ['Anna only']],
  ['a change of client', (panel) => panel.show('bob'), ['Anna only']],
  ['a new grant', (panel) => panel.invalidate(), []],
  ['a withdrawn consent', () => withdrawConsent('anna'), ['Anna only']],
])('drops a reply that comes after %s, and can send again', async (_, interrupt, drafts) => {
  const panel = await openPanel();
  await press('Send');
  await interrupt(panel);
  // The late answer to the interrupted turn.
  await panel.respond();
  const threads = [...useAiChatStore.getState().threads.values()];
  // The arrays must have the same length, so this also proves that no other thread was created,
  // for instance for Bob.
  expect(threads).toMatchObject(drafts.map((draft) => ({ draft, messages: [] })));
  expect(panel.chat.cancel).toHaveBeenCalledWith('context-1');

  // The panel must not be stuck waiting for the dropped turn: a new message goes out with a new
  // context, and its answer is shown.
  await userEvent.type(input(), '?{Enter}');
  await panel.respond();
  expect(panel.chat.send).toHaveBeenLastCalledWith(
    expect.objectContaining({ contextId: 'context-2' }),
  );
  expect(screen.getByRole('log')).toHaveTextContent('The answer');
  // A successful turn clears the draft.
  expect(input()).toHaveValue('');
});

it('lets a turn end before it follows the trainer to another section of the client', async () => {
  const { chat, ...panel } = await openPanel();
  await press('Send');
  // The section is no part of the thread's key, so this is still the same conversation.
  panel.show('anna', { section: 'nutrition', dirty: true });
  // A new context now would cut off the open turn, so the panel has to wait.
  expect(chat.context).toHaveBeenCalledOnce();
  await panel.respond();
  expect(screen.getByRole('log')).toHaveTextContent('The answer');
  // Once the answer is in, the panel asks for the context of the section that is now open.
  expect(chat.context).toHaveBeenLastCalledWith(expect.objectContaining({ section: 'nutrition' }));
});

it('keeps the draft of each client, also when its turn fails', async () => {
  const panel = await openPanel();
  await press('Send');
  // A failed turn must leave the draft, or the trainer would have to type it again.
  await panel.respond({ success: false, error_code: 'context_too_large' });
  expect(screen.getByRole('alert')).toHaveTextContent('too much at once');
  panel.show('bob');
  // Bob has no thread yet, so nothing of Anna's draft may show.
  expect(input()).toHaveValue('');
  panel.show('anna');
  expect(input()).toHaveValue('Anna only');
});

it("offers what needs a client's data only where the AI sees their contract", async () => {
  const panel = await openPanel();
  // The view names Anna but no contract, and without one the panel treats the client as unseen.
  expect(screen.getByRole('log')).toHaveTextContent('Here the AI sees no client');
  expect(screen.queryByRole('button', { name: 'Workout plan' })).toBeNull();
  panel.show('anna', { contractId: 'contract' });
  expect(screen.getByRole('log')).toHaveTextContent('Ask about this client');
  expect(screen.getByRole('button', { name: 'Workout plan' })).toBeVisible();
});

it('says why it cannot send, and accepts a new budget only within its limits', async () => {
  const { chat } = await openPanel('budget_limit');
  expect(screen.getByRole('status')).toHaveTextContent('The budget is used up.');
  // Enter must be blocked as well as the button.
  await userEvent.keyboard('{Enter}');
  expect(chat.send).not.toHaveBeenCalled();

  await userEvent.click(screen.getByText('Account and budget'));
  // The first amount is above the limit and must not be sent. The second is accepted: 0.07 euros
  // times 1,000,000 gives 70,000.
  for (const euros of ['1000000.01', '0.07']) {
    await userEvent.clear(screen.getByRole('spinbutton'));
    await userEvent.type(screen.getByRole('spinbutton'), euros);
    await press('Save');
  }
  // Comparing the full list of calls proves that only the second amount got through.
  await waitFor(() =>
    expect(chat.configure.mock.calls).toEqual([[{ enabled: true, budgetMicroEur: 70_000 }]]),
  );
});

it.each([AiChatPanel, AiConnectionsPage])(
  '%o leaves the bridge alone while AI is off',
  (Screen) => {
    // Any property read on the bridge, even without a call, reaches this mock.
    const touched = vi.fn();
    vi.stubGlobal('desktopApi', new Proxy({}, { get: touched }));
    render(<Screen />, withCache());
    expect(screen.getByText(/are switched off/)).toBeVisible();
    expect(touched).not.toHaveBeenCalled();
  },
);

it('forgets what it said about a client who withdraws a consent', async () => {
  const panel = await openPanel();
  await press('Send');
  await panel.respond();
  // Bob's withdrawal must leave Anna's conversation alone; hers must empty it at once.
  withdrawConsent('bob');
  expect(screen.getByText('The answer')).toBeVisible();
  withdrawConsent('anna');
  expect(screen.queryByText('The answer')).toBeNull();
});
