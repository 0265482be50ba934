/*
 * Tests the chat runtime through what it leaves in the chat store, the query cache, the tabs and
 * the toasts, since the component itself renders nothing. `start` mounts it on a stubbed bridge
 * and returns handles with which a test plays the other side: `emit` for events, `register` for
 * the answer to the registration, `announce` for changed tables. Each test calls `start` first, as
 * there are no listeners before the mount.
 */
import { CHAT_TYPING_EXPIRY_MS } from '@shared/chat/catalog';
import { act, render } from '@testing-library/react';
import { toast } from 'sonner';
import { afterEach, expect, it, vi } from 'vitest';
import { queryKeys } from '@/lib/query/keys';
import { useChatStore } from '@/stores/chat-store';
import { useLayoutStore } from '@/stores/layout-store';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { openConversation } from '../lib/chat-tabs';
import { bubbleOf } from '../lib/message-payload';
import { ChatRuntime } from './chat-runtime';

// Without a user id in the auth store `ChatRuntime` mounts nothing and so subscribes to nothing.
signedIn();
afterEach(() => vi.useRealTimers());

const EVENTS = [
  'onChatTypingStart',
  'onChatNewMessage',
  'onChatConversationDeleted',
  'onChatNotificationNavigate',
  'onRealtimeReconnecting',
] as const;
/**
 * Called anew for each check, because a state object read earlier would not show later changes.
 */
const chat = useChatStore.getState;

/**
 * Keeps one listener per event name: a second subscription to the same name would replace the
 * first.
 */
function start() {
  const listeners = new Map<string, (payload: object) => void>();
  const subscribe = (name: string) => (listener: (payload: object) => void) => {
    listeners.set(name, listener);
    return () => listeners.delete(name);
  };
  // Does nothing until the runtime has asked to be registered; from then on it holds the resolver
  // of that open promise. A test thereby decides whether events come before or after the answer.
  let answer = (_response: object) => {};
  const unregister = vi.fn(async () => ({ success: true }));
  const { announce } = stubBridge({
    ...Object.fromEntries(EVENTS.map((name) => [name, subscribe(name)])),
    chatRegisterRuntime: () => new Promise((resolve) => (answer = resolve)),
    chatUnregisterRuntime: unregister,
  });
  const { cache, wrapper } = withCache();
  const { unmount } = render(<ChatRuntime />, { wrapper });
  return {
    cache,
    announce,
    unmount,
    unregister,
    emit: (name: (typeof EVENTS)[number], payload: object) =>
      act(() => listeners.get(name)?.(payload)),
    // The async `act` also lets the code that waits for the answer run before the test goes on.
    register: (status: string) => act(async () => answer({ success: true, data: { status } })),
  };
}

// The answer describes an earlier moment than the event that overtook it, so `connected` must not
// replace `reconnecting`.
it('lets a connection event win over a late registration', async () => {
  const { emit, register } = start();
  emit('onRealtimeReconnecting', { attempt: 2, maxAttempts: 5 });
  await register('connected');
  expect(chat().connectionStatus).toBe('reconnecting');
});

// With `connected` in the store the status strip stays hidden, so a normal start doesn't look like
// a failure.
it('shows no lost connection while the first one is still to come', async () => {
  const { register } = start();
  await register('starting');
  expect(chat().connectionStatus).toBe('connected');
});

// With an expiry of E, the announcements come at 0 and E - 1. The second check is at 2E - 2, past
// the end of the first announcement but not of the second, so one user remains. The third is 2E -
// 2 after the last announcement, and the list is empty.
it('drops a typing user only after the last announcement has expired', () => {
  vi.useFakeTimers();
  const { emit } = start();
  const counts = [0, 1, 2].map((round) => {
    if (round < 2) emit('onChatTypingStart', { conversationId: 'c', userId: 'anna' });
    vi.advanceTimersByTime(CHAT_TYPING_EXPIRY_MS - 1);
    return chat().getTypingUsers('c').length;
  });
  expect(counts).toEqual([1, 1, 0]);
});

it('takes a message for the end of its typing', () => {
  const { emit } = start();
  for (const userId of ['anna', 'ben']) emit('onChatTypingStart', { conversationId: 'c', userId });
  emit('onChatNewMessage', { conversation_id: 'c', sender_id: 'anna' });
  expect(chat().getTypingUsers('c')).toMatchObject([{ userId: 'ben' }]);
});

// The expected pair stands for conversations a and b. An update names its conversation, so only a
// becomes outdated. A deletion carries just the message id, and an empty change says nothing at
// all, so both lists have to be refreshed.
it.each([
  [{ updates: [{ id: 'm', conversation_id: 'a' }] }, [true, false]],
  [{ deletes: ['m'] }, [true, true]],
  [{}, [true, true]],
])('refreshes the message lists that %j may touch', (changes, outdated) => {
  const { cache, announce } = start();
  const keys = ['a', 'b'].map((id) => queryKeys.chat.newestMessages(id, 50));
  for (const key of keys) cache.setQueryData(key, []);
  announce('chat_messages', changes);
  expect(keys.map((key) => cache.getQueryState(key)?.isInvalidated)).toEqual(outdated);
});

// The deletion of `open` arrives twice, as an event and as a table change, while `closed` has no
// tab. One toast in total covers both rules, and the tab must be gone as well.
it('announces a deletion once, and only of an open conversation', () => {
  const notice = vi.spyOn(toast, 'info');
  const { emit, announce } = start();
  act(() => openConversation('open', null));
  emit('onChatConversationDeleted', { id: 'open' });
  announce('chat_conversations', { deletes: ['open', 'closed'] });
  expect(notice).toHaveBeenCalledOnce();
  expect(useLayoutStore.getState().tabs).toEqual({});
});

it('leads from a banner to its message, wherever the conversation was left', () => {
  const place = { conversationId: 'c', messageId: 'm' };
  start().emit('onChatNotificationNavigate', place);
  expect(chat()).toMatchObject({ selectedConversationId: 'c', pendingScrollToMessage: place });
});

// Pending messages are also read through their getter, in addition to the serialised state.
// Unmounting stands for the end of the session here.
it('leaves nothing of the account behind', () => {
  const { unmount, unregister } = start();
  const bubble = bubbleOf({ conversationId: 'c', content: 'Private' }, 'me');
  chat().addPendingMessage('c', bubble);
  chat().setEditingMessage(bubble);
  chat().setForwardMessageContent('Private');
  unmount();
  expect(JSON.stringify([chat(), chat().getPendingMessages('c')])).not.toContain('Private');
  expect(unregister).toHaveBeenCalledOnce();
});
