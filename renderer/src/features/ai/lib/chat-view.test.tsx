/*
 * Pins down what the chat derives from a tab, and how the chat store drops threads and editor
 * details. The first test calls `aiChatView` directly; the others drive the one shared store, by
 * its actions or through mounted hooks.
 */
import { renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { expect, it } from 'vitest';
import { useAuthStore } from '@/stores/auth-store';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { AiChatEditorContext, useAiChatViewDetails } from '../hooks/use-ai-chat-view-details';
import { useAiChatStore } from './chat-store';
import { aiChatView } from './chat-view';

signedIn();
const store = useAiChatStore.getState;
/**
 * Every row gets all of these, so a row also proves which ones its kind leaves out; `note` must
 * appear in none.
 */
const params = { mode: 'plan', templateId: 't', clientUserId: 'anna', contractId: 'c', note: 'x' };

it.each([
  [
    'workout-template',
    {},
    { kind: 'workout_plan', entityId: 't', clientId: 'anna', contractId: 'c' },
  ],
  ['nutrition-template', { clientId: 'ben' }, { kind: 'nutrition_template', entityId: 't' }],
  [
    'client-detail',
    { contractId: '', section: 'planning', workoutId: 'w', dirty: true },
    { kind: 'client', clientId: 'anna', section: 'planning', dirty: true },
  ],
  ['task-board', {}, { kind: 'other' }],
] as const)('shows the chat no more of a %s tab than its kind allows', (type, details, view) => {
  // The strict comparison also fails on a key that is present but undefined, so dropped members
  // must be truly absent.
  expect(aiChatView({ id: 'tab', type, params }, details)).toStrictEqual({
    tabId: 'tab',
    dirty: false,
    ...view,
  });
});

// Twenty threads fill the store. Typing in `view 0` again moves it to the end, which leaves `view
// 1` the oldest when `view 20` needs room.
it('evicts the thread that was typed in longest ago, and forgets all with the role', () => {
  for (let index = 0; index < 20; index++) store().setDraft(`view ${index}`, 'Hi');
  store().setDraft('view 0', 'Hi again');
  store().setDraft('view 20', 'Hi');
  expect(['view 0', 'view 1', 'view 2'].map((key) => store().threads.has(key))).toEqual([
    true,
    false,
    true,
  ]);
  // Only the role differs from the account, and that alone must empty the store.
  useAuthStore.getState().setAuth({ ...ACCOUNT, role: 'manager' });
  expect(store().threads.size).toBe(0);
});

it('keeps the details of the newest editor of the right kind', () => {
  const host = aiChatView({ id: 'tab', type: 'client-detail', params });
  const wrapper = ({ children }: { children: ReactNode }) => (
    <AiChatEditorContext value={host}>{children}</AiChatEditorContext>
  );
  // All three hooks share one host, and so one details key. The second takes the entry over from
  // the first, and the third asks for a kind that the host doesn't have.
  const older = renderHook(() => useAiChatViewDetails('client', { contractId: 'old' }), {
    wrapper,
  });
  renderHook(() => useAiChatViewDetails('client', { contractId: 'new' }), { wrapper });
  renderHook(() => useAiChatViewDetails('workout_plan', { contractId: 'plan' }), { wrapper });
  // The entry now carries the lease of the newer editor, so this late unmount must not remove it.
  older.unmount();
  expect([...store().views.values()]).toMatchObject([{ details: { contractId: 'new' } }]);
});
