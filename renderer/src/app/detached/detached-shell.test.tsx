import { AI_AVAILABILITY } from '@shared/ai/availability';
import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeAll, expect, it, onTestFinished } from 'vitest';
import { i18n } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { DetachedShell } from './detached-shell';

signedIn();
beforeAll(() => i18n.changeLanguage('en'));

it('goes on with a question to the AI while its pane is hidden', async () => {
  Object.assign(AI_AVAILABILITY, { chat: true });
  onTestFinished(() => void Object.assign(AI_AVAILABILITY, { chat: false }));
  let reply = (_: unknown) => {};
  const chat = {
    status: async () => ok({ enabled: true, status: 'ready' }),
    context: async () => ok({ id: 'context' }),
    send: () => new Promise((resolve) => (reply = resolve)),
    cancel: async () => ok(undefined),
    account: async () => ok({ accountEnabled: true, canManage: false, budgetMicroEur: 0 }),
  };
  stubBridge({ ai: { chat, onAiChatInvalidated: () => () => {} } });
  const tab = { tabId: 'help', tabType: 'help', tabParams: {}, title: 'Help' };
  render(<DetachedShell mode={{ isDetached: true, ...tab }} />, withCache());
  const toggle = screen.getByRole('button', { name: 'Show or hide the AI chat' });
  await userEvent.click(toggle);
  await userEvent.type(
    await screen.findByRole('textbox', { name: 'Instruction for the AI' }),
    'Why?{Enter}',
  );
  await userEvent.click(toggle);
  await act(async () => reply(ok({ text: 'Because.', usage: null, proposalIds: [] })));
  await userEvent.click(toggle);
  expect(screen.getByRole('log')).toHaveTextContent('Because.');
});
