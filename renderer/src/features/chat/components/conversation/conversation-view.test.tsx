/*
 * Mounts the conversation view on a stubbed bridge with a query cache per test. Each test keeps
 * its server data in a local array that the stubs read afresh on every call. Changing that array
 * and then invalidating the chat queries plays the part of a change made by somebody else. The
 * tests then check what was re-rendered, closed or kept on screen.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { EditorTabContext } from '@/lib/editors/editor-tab-context';
import { queryKeys } from '@/lib/query/keys';
import { useLayoutStore } from '@/stores/layout-store';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { MESSAGE_PAGE_SIZE } from '../../hooks/use-chat-queries';
import { closeConversationTabs, openConversation } from '../../lib/chat-tabs';
import { formatMessageTime } from '../../lib/message-time';
import { ConversationView } from './conversation-view';

// A row formats its time once per render.
vi.mock('../../lib/message-time', { spy: true });

signedIn();

/**
 * One number drives id, text and time, so numeric order is also time order: 5 gives "m5", "Note 5"
 * and 12:05 UTC on 6 May, as months count from 0. Numbers above 59 roll over into the next hour
 * and keep rising.
 */
const messageAt = (minute: number) => ({
  id: `m${minute}`,
  conversation_id: 'c',
  sender_id: 'anna',
  content: `Note ${minute}`,
  created_at: new Date(Date.UTC(2024, 4, 6, 12, minute)).toISOString(),
});

it('renders no row for a keystroke, and only the new one for an incoming message', async () => {
  // Exactly one page, from minute 0 up to the page size less one.
  const stored = Array.from({ length: MESSAGE_PAGE_SIZE }, (_, minute) => messageAt(minute));
  const conversation = { id: 'c', title: 'Anna', isGroup: false, participantIds: ['anna'] };
  stubBridge({
    // Cloned so that each fetch yields new objects, even when nothing changed. Rows that stay
    // untouched therefore cannot owe it to this stub returning the same reference.
    chatGetAllConversations: async () => ({
      success: true,
      data: structuredClone([{ ...conversation, lastMessageAt: stored.at(-1)?.created_at }]),
    }),
    // After the push below, the newest page starts at "Note 1": the window moves on by one while
    // its length stays the same.
    chatGetMessages: async () => ({ success: true, data: stored.slice(-MESSAGE_PAGE_SIZE) }),
  });
  const { cache, wrapper } = withCache();
  const { unmount } = render(<ConversationView conversationId="c" isActive />, { wrapper });
  await screen.findByText('Note 0');
  // Forgets the calls of the first render, so that the assertion at the end counts just what the
  // keystroke and the new message cause.
  vi.mocked(formatMessageTime).mockClear();

  fireEvent.change(screen.getByLabelText(i18n.t('chat.composer.placeholder')), {
    target: { value: 'H' },
  });
  const incoming = messageAt(MESSAGE_PAGE_SIZE);
  stored.push(incoming);
  await act(() => cache.invalidateQueries({ queryKey: queryKeys.chat.all() }));
  await screen.findByText(incoming.content);

  // A single call with the new message's time. Any older row rendered again, by either event,
  // would add a call and break the equality.
  expect(vi.mocked(formatMessageTime).mock.calls).toEqual([[incoming.created_at]]);
  // The end of typing is announced on unmount, while the bridge is still there.
  unmount();
});

it('takes an opened photo away when its sender deletes it', async () => {
  const photo = { ...messageAt(0), content: '', media_type: 'image', media_url: 'https://a/photo' };
  // Shared by the message list and the single-entity lookup below, so emptying it deletes the
  // photo for both at once.
  const mirror = [photo];
  const conversation = { id: 'c', title: 'Anna', isGroup: false, participantIds: ['anna'] };
  stubBridge({
    chatGetAllConversations: async () => ({ success: true, data: [conversation] }),
    chatGetMessages: async () => ({ success: true, data: [...mirror] }),
    fetchMedia: async () => ({ success: true, data: 'media-cache://a' }),
  });
  // Answers alike for whatever entity is asked for. Once the mirror is empty, the lookup succeeds
  // with null, which stands for a deleted record and not for a failed read.
  vi.stubGlobal('api', {
    entity: () => ({
      get: async () => ({ success: true, data: mirror[0] ?? null }),
      getPageAdvanced: async () => ({ success: true, data: { items: [], total: 0 } }),
    }),
  });
  const { cache, wrapper } = withCache();
  const { unmount } = render(<ConversationView conversationId="c" isActive />, { wrapper });
  fireEvent.click(await screen.findByAltText(i18n.t('chat.media.attachmentAlt')));
  const opened = () => screen.queryByAltText(i18n.t('chat.media.fullSizeAlt'));
  // Waits for the photo to be open and for all queries to rest. A fetch still under way could
  // otherwise mix with the invalidation that follows.
  await vi.waitFor(() => expect([opened(), cache.isFetching()]).toEqual([expect.anything(), 0]));

  mirror.length = 0;
  await act(() => cache.invalidateQueries({ queryKey: queryKeys.chat.all() }));
  await vi.waitFor(() => expect(opened()).toBeNull());
  unmount();
});

it('keeps a half-written message when somebody deletes the conversation', async () => {
  const mirror = [{ id: 'c', title: 'Team', isGroup: true, participantIds: ['anna'] }];
  const sendMessage = vi.fn();
  stubBridge({
    chatGetAllConversations: async () => ({ success: true, data: [...mirror] }),
    chatGetMessages: async () => ({ success: true, data: [] }),
    chatSendMessage: sendMessage,
  });
  // Puts the tab "chat-c" into the layout store. The context value below names the same tab, which
  // is how the view finds the dirty flag of its own draft.
  openConversation('c', 'Team');
  const { cache, wrapper } = withCache();
  const view = (
    <EditorTabContext value="chat-c">
      <ConversationView conversationId="c" isActive />
    </EditorTabContext>
  );
  const { unmount } = render(view, { wrapper });
  const field = await screen.findByLabelText(i18n.t('chat.composer.placeholder'));
  fireEvent.change(field, { target: { value: 'Half a thou' } });

  mirror.length = 0;
  // Runs while the draft is unsent. The last assertion shows that the tab is still there
  // afterwards.
  expect(closeConversationTabs('c')).toBe(true);
  await act(() => cache.invalidateQueries({ queryKey: queryKeys.chat.all() }));
  await screen.findByText(i18n.t('chat.composer.undeliverable'));
  fireEvent.keyDown(field, { key: 'Enter' });
  expect(field).toHaveProperty('value', 'Half a thou');
  // The same element must still be in the document. A composer mounted anew would leave this
  // reference detached, even if it restored the text.
  expect(field.isConnected).toBe(true);
  expect(sendMessage).not.toHaveBeenCalled();
  expect(Object.keys(useLayoutStore.getState().tabs)).toEqual(['chat-c']);
  unmount();
});
