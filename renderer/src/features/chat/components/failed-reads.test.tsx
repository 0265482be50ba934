/*
 * Checks how the chat screens behave when a read from the bridge fails, and how the sidebar leads
 * to an archived match. Each test stubs just the bridge members it needs, renders the real
 * component with a cache, and then acts through roles, titles and translated texts. Waiting for a
 * certain element before the next step matters here, since it proves that the earlier read has
 * settled.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import type { ComponentType } from 'react';
import { toast } from 'sonner';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { bubbleOf } from '../lib/message-payload';
import { NewChatPage } from '../pages/new-chat-page';
import { ConversationView } from './conversation/conversation-view';
import { ChatSidebar } from './list/chat-sidebar';
import { ChatMediaDocument } from './media/chat-media-document';

signedIn();

const ANNA = { id: 'anna', name: 'Anna', email: '', avatar: null, type: 'client', isOnline: false };
const GROUP = { id: 'c', title: 'Runners', isGroup: true, isArchived: false, participantIds: [] };

/**
 * Narrowing the keys to these three lets the compiler catch a mistyped one in the table below.
 */
type EmptyText = 'chat.noContacts' | 'chat.noConversations' | 'chat.conversationUnavailable';

// A row holds the test's label, the screen, the bridge member that it reads from, one record for
// the successful second read, and the empty text that must not appear after a failure.
it.each<[string, ComponentType, string, object, EmptyText]>([
  ['contacts', NewChatPage, 'chatGetClients', ANNA, 'chat.noContacts'],
  ['conversations', ChatSidebar, 'chatGetAllConversations', GROUP, 'chat.noConversations'],
  [
    'a conversation',
    () => <ConversationView conversationId="c" isActive={false} />,
    'chatGetAllConversations',
    GROUP,
    'chat.conversationUnavailable',
  ],
])('offers to load %s again instead of showing none', async (_, Screen, member, row, none) => {
  // The wide return type lets the same mock fail first and resolve with data later.
  const read = vi.fn(async (): Promise<object> => ({ success: false, error: 'Disk failure' }));
  stubBridge({ [member]: read });
  render(<Screen />, withCache());
  // The retry button shows that the failure has been rendered. Without this wait, the check for
  // the absent empty text would pass while the screen is still loading.
  const retry = await screen.findByRole('button', { name: i18n.t('common.retry') });
  expect(screen.queryByText(i18n.t(none))).toBeNull();
  read.mockResolvedValue({ success: true, data: [row] });
  fireEvent.click(retry);
  // One pattern serves both records, and the name may appear more than once on a screen.
  expect((await screen.findAllByText(/Anna|Runners/)).length).toBeGreaterThan(0);
});

it('leads from a search to the conversation that is in the archive', async () => {
  const archived = { ...GROUP, isArchived: true };
  stubBridge({
    chatGetAllConversations: async () => ok([archived]),
    chatSearchMessages: async () => ok([]),
  });
  render(<ChatSidebar />, withCache());
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'runn' } });
  // The sidebar starts on the active conversations, so the match for "runn" is hidden and this
  // button is offered instead.
  fireEvent.click(await screen.findByRole('button', { name: i18n.t('chat.list.showArchive') }));
  await screen.findByText('Runners');
});

it('says why a document can’t be opened', async () => {
  stubBridge({ fetchMedia: async () => ({ success: false, error: 'HTTP 404', status: 404 }) });
  const said = vi.spyOn(toast, 'error');
  const message = bubbleOf({ conversationId: 'c', content: 'plan.pdf' }, 'anna');
  render(<ChatMediaDocument src="https://files/plan.pdf" message={message} isOwn />, withCache());
  // The save button replaces the spinner once loading has ended. A click before that would find
  // neither a link, an error nor a cached file, and no toast would follow.
  await screen.findByRole('button', { name: i18n.t('chat.actions.saveAs') });
  fireEvent.click(screen.getByTitle('plan.pdf'));
  await vi.waitFor(() => expect(said.mock.lastCall?.[0]).toBe(i18n.t('errors.notFound')));
});

it('saves a document whose original name can’t be read', async () => {
  const save = vi.fn(async () => ok(true));
  stubBridge({
    fetchMedia: async () => ok('media-cache://ab'),
    // With the metadata out of reach, the file name has to come from the message's content. The
    // source address doesn't contain it, so the expected "plan.pdf" can't come from there.
    chatGetMediaMetadata: async () => ({ success: false, error: 'fetch failed' }),
    chatDownloadMedia: save,
  });
  const message = {
    ...bubbleOf({ conversationId: 'c', content: 'plan.pdf' }, 'anna'),
    mediaId: 'm',
  };
  render(<ChatMediaDocument src="https://files/1" message={message} isOwn />, withCache());
  fireEvent.click(await screen.findByRole('button', { name: i18n.t('chat.actions.saveAs') }));
  const title = i18n.t('chat.media.saveDialogTitle');
  await vi.waitFor(() => expect(save).toHaveBeenCalledWith('https://files/1', 'plan.pdf', title));
});
