/*
 * Tests what happens to messages, files, recordings, edits and broadcasts around a request: what
 * is shown before the answer, what a refusal takes back and which half-written words survive. The
 * real hooks run against a stubbed bridge. Where a test has to act while a request is open, held()
 * keeps the call waiting until the test answers it. The hooks share state through the chat store,
 * so the order of the steps within a test matters.
 */
import { NOT_SENT } from '@shared/chat/broadcast-failure';
import type { SetVideoReference } from '@shared/chat/set-video-reference';
import {
  act,
  fireEvent,
  type RenderHookOptions,
  renderHook,
  waitFor,
} from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { editorsOfTabs } from '@/lib/editors/editor-registry';
import { EditorTabContext } from '@/lib/editors/editor-tab-context';
import { saveAllWindowEditors } from '@/lib/editors/save-editors';
import { refuseStrayPresses } from '@/lib/input/double-click';
import { queryKeys } from '@/lib/query/keys';
import { accountStorage, openAccountStorage } from '@/stores/account-storage';
import { useAuthStore } from '@/stores/auth-store';
import { useChatStore } from '@/stores/chat-store';
import { useUnsavedWords } from '@/stores/unsaved-words';
import { stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { bubbleOf } from '../lib/message-payload';
import { setVideoDraftKey } from '../lib/set-video-draft-key';
import { useBroadcastDraft } from './use-broadcast-draft';
import {
  useAddReaction,
  useDeleteMessage,
  useRemoveReaction,
  useTogglePinMessage,
} from './use-chat-mutations';
import { useMessages } from './use-chat-queries';
import { useComposer } from './use-composer';
import { useContextSend } from './use-context-send';
import { useMediaSend } from './use-media-send';

signedIn();
// The store lives outside React, so a staged set or a pending message would otherwise reach the
// next test.
beforeEach(() => useChatStore.setState(useChatStore.getInitialState()));

const SET: SetVideoReference = {
  client_id: 'a',
  session_id: 'b',
  session_exercise_id: 'c',
  set_id: 'd',
  media_id: 'e',
};
/**
 * The one answer to every upload here, for recordings and chosen files alike.
 */
const UPLOADED = { success: true, data: { id: 'file', url: '/file', media_type: 'audio' } };
/**
 * Stages the set as SetVideoChatEntry does, under the key for this account, this company and
 * conversation c.
 */
const stage = () =>
  useChatStore
    .getState()
    .stageSetVideoDraft(setVideoDraftKey(ACCOUNT.userId, ACCOUNT.companyId, 'c'), SET);

/** A request that the test resolves when it wants to. */
function held() {
  // Calls are answered in the order in which they came: the first answer goes to the oldest call
  // that is still open.
  const waiting: ((response: object) => void)[] = [];
  const call = vi.fn((..._args: unknown[]) => new Promise((resolve) => waiting.push(resolve)));
  async function answer(response: object) {
    // A call may reach the bridge only after some asynchronous steps. Without waiting, shift()
    // would find nothing and the answer would be lost.
    await waitFor(() => expect(waiting).not.toEqual([]));
    await act(async () => waiting.shift()?.(response));
  }
  return { call, answer };
}

/**
 * Joins the three hooks for one conversation. The sender goes into the composer, and the
 * composer's sendAnswer goes into the media hook, so a file or a recording is sent through the
 * composer too. Upload errors go back to the sender, where the tests read them.
 */
function conversation() {
  const [send, upload] = [held(), held()];
  // Stands in for both the file dialog and the saving of a recording, so that either goes straight
  // on to the upload.
  const file = async () => ({ success: true, data: { filePath: 'file' } });
  stubBridge({
    chatSendMessage: send.call,
    uploadViaServer: upload.call,
    chatOpenFileDialog: file,
    chatSaveTempAudioFile: file,
  });
  const { cache, wrapper } = withCache();
  const { result } = renderHook(
    () => {
      const sender = useContextSend('c', false, () => {});
      const composer = useComposer('c', [], sender);
      return {
        ...sender,
        composer,
        ...useMediaSend('c', composer.sendAnswer, sender.sayUploadError),
      };
    },
    { wrapper },
  );
  // The void keeps act from waiting for the send, which stays open until the test answers it.
  const write = (content: string) =>
    act(() => void result.current.sendContextMessage({ conversationId: 'c', content }));
  return { cache, result, send, upload, write };
}

it('shows a message below what it answers although the clock is slow', async () => {
  const { cache, write } = conversation();
  // Ten minutes ahead of this clock, which is how the server's time looks to a computer that is
  // slow. The new message has to take over this time, since its own would place it above the last
  // one.
  const lastMessageAt = new Date(Date.now() + 600_000).toISOString();
  cache.setQueryData(queryKeys.chat.conversations(), [{ id: 'c', lastMessageAt }]);
  write('one');
  await waitFor(() =>
    expect(useChatStore.getState().getPendingMessages('c')).toMatchObject([
      { createdAt: lastMessageAt },
    ]),
  );
});

it('fails only the bubble whose send failed', async () => {
  const { send, write } = conversation();
  write('one');
  write('two');
  // Answers the first message, as the older of the two open calls.
  await send.answer({ success: false, error: 'Refused' });
  const statuses = () =>
    useChatStore
      .getState()
      .getPendingMessages('c')
      .map(({ status }) => status);
  expect(statuses()).toEqual(['failed', 'sending']);
  await send.answer({ success: true, data: {} });
  // A message that was sent leaves the pending list, while the failed one stays there.
  await waitFor(() => expect(statuses()).toEqual(['failed']));
});

it('keeps a staged set until a message has carried it', async () => {
  stage();
  const { result, send, write } = conversation();
  write('one');
  await send.answer({ success: false, error: 'Refused' });
  // The error shows that the refusal has been dealt with. Writing earlier would meet a set that is
  // still on its way.
  await waitFor(() => expect(result.current.uploadError).toBeDefined());
  write('two');
  await send.answer({ success: true, data: {} });
  await waitFor(() => expect(result.current.stagedReference).toBeUndefined());
  // The second message carried the set again, although the first had already tried.
  expect(send.call.mock.lastCall).toContain(SET);
});

it('keeps the recorder open when the hand-off is refused', async () => {
  stage();
  const { result, upload, write } = conversation();
  // Takes the staged set with it and is never answered, so the set is still in use when the
  // recording is handed over.
  write('still on its way');
  act(() => result.current.showRecorder('voice'));
  act(() => void result.current.sendVoice(new Blob(['sound']), []));
  await upload.answer(UPLOADED);
  // With the recorder still open the recording isn't lost, and the user is told why it wasn't
  // sent.
  expect(result.current).toMatchObject({ recorder: 'voice', uploadError: expect.any(String) });
});

it('sends nothing, and says nothing, when the company changes during an upload', async () => {
  const { result, send, upload } = conversation();
  act(() => void result.current.attach());
  await waitFor(() => expect(upload.call).toHaveBeenCalled());
  // The upload belongs to the former company, so its result must not go out under the new one.
  act(() => useAuthStore.getState().setAuth({ ...ACCOUNT, companyId: 'other' }));
  await upload.answer(UPLOADED);
  expect(send.call).not.toHaveBeenCalled();
  // The upload counts as finished and leaves no error for someone who has moved on.
  expect(result.current).toMatchObject({ isUploading: false, uploadError: undefined });
});

it('sends no file whose upload was cancelled, and takes another one meanwhile', async () => {
  const { result, send, upload } = conversation();
  act(() => void result.current.attach());
  await waitFor(() => expect(upload.call).toHaveBeenCalledTimes(1));
  // Called without a kind, it closes the recorder, and that cancels the running upload as well.
  act(() => result.current.showRecorder());
  // Free again at once, although the bridge hasn't answered the first upload yet.
  expect(result.current.isUploading).toBe(false);
  act(() => void result.current.attach());
  // This answer belongs to the cancelled upload, as the older call, and must lead to no message.
  await upload.answer(UPLOADED);
  expect(send.call).not.toHaveBeenCalled();
  // The second answer belongs to the file chosen afterwards, which is sent as usual.
  await upload.answer(UPLOADED);
  await waitFor(() => expect(send.call).toHaveBeenCalledTimes(1));
});

it('answers with what is sent next, also with a recording', async () => {
  const { result, send, upload } = conversation();
  // Gets an id of its own, so that the last check can recognise it among the arguments.
  const asked = {
    ...bubbleOf({ conversationId: 'c', content: 'Like this?' }, 'anna'),
    id: 'asked',
  };
  act(() => useChatStore.getState().setReplyingTo(asked));
  act(() => void result.current.sendVoice(new Blob(['sound']), []));
  await upload.answer(UPLOADED);
  await waitFor(() => expect(send.call).toHaveBeenCalledTimes(1));
  // The answer has been given, so the next message must not refer to it again.
  expect(result.current.composer.replyingTo).toBeNull();
  // The third argument of the send is the id of the message that is answered.
  expect(send.call.mock.lastCall?.[2]).toBe('asked');
});

/**
 * Renders a composer without the media hook, for tests that only write. Composers rendered by
 * separate calls still share the chat store, as two open chats do.
 */
const renderComposer = (id = 'c', options: RenderHookOptions<unknown> = withCache()) =>
  renderHook(
    () =>
      useComposer(
        id,
        [],
        useContextSend(id, false, () => {}),
      ),
    options,
  );

it('moves half-written words with their tab, and not into another window with the same chat', () => {
  stubBridge({ chatSendTypingStart: async () => {}, chatSendTypingStop: async () => {} });
  // Starts with an empty storage for the account, so no words from elsewhere can be found in it.
  openAccountStorage(ACCOUNT.userId, {});
  const { wrapper: Cache } = withCache();
  // Both composers show conversation c and differ only in the id of their tab, which is what must
  // keep their words apart.
  const inTab = (tabId: string) =>
    renderComposer('c', {
      wrapper: ({ children }) => (
        <Cache>
          <EditorTabContext value={tabId}>{children}</EditorTabContext>
        </Cache>
      ),
    });
  const [moved, third] = [inTab('moved'), inTab('third')];
  act(() => moved.result.current.setText('How is'));
  act(() => third.result.current.setText('See you'));
  // Hands over the words as a tab does when it moves to another window, and the composer is gone
  // only after that.
  editorsOfTabs(['moved'])[0]?.recovery?.carry?.();
  moved.unmount();
  // Browsers send this event only to other windows. Sending it by hand for each key lets the third
  // tab hear of the change as if it were in one.
  for (const key of accountStorage.keys())
    act(() => void window.dispatchEvent(new StorageEvent('storage', { key })));
  expect(third.result.current.text).toBe('See you');
  third.unmount();
  // A new composer with the same tab id finds the words that were handed over.
  expect(inTab('moved').result.current.text).toBe('How is');
});

it('keeps a half typed edit while it is being saved, and while another conversation has one', async () => {
  const update = held();
  stubBridge({ chatUpdateMessage: update.call });
  const { result } = renderComposer();
  const type = (text: string) => act(() => result.current.setText(text));
  const message = bubbleOf({ conversationId: 'c', content: 'One' }, ACCOUNT.userId);
  act(() => useChatStore.getState().setEditingMessage(message));
  type('Two');
  act(() => result.current.submit());
  // Typed while the save of "Two" is still open, so the answer must not close the edit or empty
  // the field.
  type('Two, three');
  await update.answer({ success: true, data: {} });
  // Can be submitted again once the save is over, since the text differs from what was saved.
  await waitFor(() => expect(result.current.canSubmit).toBe(true));
  // The edit now starts from the saved "Two", and the rest that was typed is still to be saved.
  const kept = { text: 'Two, three', editing: { content: 'Two' } };
  expect(result.current).toMatchObject(kept);
  // An edit in another conversation must leave this one as it is, though both are in the same
  // store.
  const elsewhere = { ...message, id: 'other', conversationId: 'other' };
  act(() => useChatStore.getState().setEditingMessage(elsewhere));
  expect(result.current).toMatchObject(kept);
});

it('keeps what is half written while something else is answered or edited, here and elsewhere', () => {
  const message = (id: string, conversationId: string) => ({
    ...bubbleOf({ conversationId, content: id }, ACCOUNT.userId),
    id,
  });
  stubBridge({ chatSendTypingStart: async () => {}, chatSendTypingStop: async () => {} });
  const [composer, other] = [renderComposer().result, renderComposer('d').result];
  const { setReplyingTo, setEditingMessage } = useChatStore.getState();
  // Gives the id being edited, the id being answered and the text, so that one comparison covers
  // all three.
  const shown = () => {
    const { editing, replyingTo, text } = composer.current;
    return [editing?.id, replyingTo?.id, text];
  };
  act(() => setReplyingTo(message('asked', 'c')));
  act(() => composer.current.setText('On Monday'));
  // Answering in d must change neither the answer nor the words in c.
  act(() => setReplyingTo(message('asked there', 'd')));
  expect(other.current.replyingTo?.id).toBe('asked there');
  expect(shown()).toEqual([undefined, 'asked', 'On Monday']);

  // Three edits begin one after another, each before the last is finished. Nothing is typed in the
  // middle one, so there is nothing of it to keep.
  for (const id of ['first', 'untouched', 'second']) {
    act(() => setEditingMessage(message(id, 'c')));
    if (id !== 'untouched') act(() => composer.current.setText(`${id}, again`));
  }
  const seen = [shown()];
  // Each cancel goes back one step. From "second, again" it leads to "first, again", passing over
  // the untouched edit, then to the answer with "On Monday". The third drops only the answer and
  // leaves the words.
  for (let step = 0; step < 3; step += 1) {
    act(() => composer.current.cancel());
    seen.push(shown());
  }
  expect(seen).toEqual([
    ['second', undefined, 'second, again'],
    ['first', undefined, 'first, again'],
    [undefined, 'asked', 'On Monday'],
    [undefined, undefined, 'On Monday'],
  ]);
  // Ends the typing notice while the bridge is still there.
  act(() => composer.current.setText(''));
});

it('presses nothing at another message that has moved under the pointer once one is answered', () => {
  refuseStrayPresses();
  // Only the performance clock is faked, so the 400 ms below pass at once while timers stay real.
  vi.useFakeTimers({ toFake: ['performance'] });
  renderComposer();
  const [reply, pin] = [document.createElement('button'), document.createElement('button')];
  document.body.append(reply, pin);
  fireEvent.mouseDown(reply, { detail: 1 });
  const asked = bubbleOf({ conversationId: 'c', content: 'Monday?' }, 'anna');
  act(() => useChatStore.getState().setReplyingTo(asked));
  // With the first button gone, another message's button lies under the pointer, as when the list
  // shifts.
  reply.remove();
  vi.advanceTimersByTime(400);
  // fireEvent returns false when the event was cancelled. A detail of 2 marks the second press of
  // a double click, which was meant for the button that has gone.
  expect(fireEvent.mouseDown(pin, { detail: 2 })).toBe(false);
  vi.useRealTimers();
  pin.remove();
});

it('keeps the answer that was begun while a message with a set was on its way', async () => {
  const send = held();
  stubBridge({
    chatSendMessage: send.call,
    // Typing sends these notices, so the bridge needs them even though the test doesn't look at
    // them.
    chatSendTypingStart: async () => {},
    chatSendTypingStop: async () => {},
  });
  stage();
  const { result } = renderComposer();
  act(() => result.current.setText('Well done'));
  act(() => result.current.submit());
  const asked = bubbleOf({ conversationId: 'c', content: 'And next time?' }, 'anna');
  // Begun after the submit and before its answer, so it belongs to the next message and must
  // outlast the success of this one.
  act(() => useChatStore.getState().setReplyingTo(asked));
  await send.answer({ success: true, data: {} });
  // The text that was sent is gone, and the newer answer is still there.
  await waitFor(() =>
    expect(result.current).toMatchObject({ text: '', replyingTo: { content: 'And next time?' } }),
  );
});

it('edits and answers a message as it reads now, and hands back the words of an edit once it is deleted', async () => {
  // The message as the server has it now, or null once it is deleted. Each read returns whatever
  // stands here at that time.
  let stored: object | null = { id: 'a', conversation_id: 'c', content: 'One' };
  const get = async () => ({ success: true, data: stored });
  vi.stubGlobal('api', { entity: () => ({ get }) });
  const { cache, wrapper } = withCache();
  const { result } = renderComposer('c', { wrapper });
  // Changes the stored message and makes the queries of the message lists read again, as after a
  // change on another device.
  const store = async (content: string | null) => {
    stored = content === null ? null : { ...stored, content };
    await act(() => cache.invalidateQueries({ queryKey: queryKeys.chat.messageList() }));
  };
  // Has the same id as the stored message, so that the two can be matched.
  const message = { ...bubbleOf({ conversationId: 'c', content: 'One' }, ACCOUNT.userId), id: 'a' };
  act(() => useChatStore.getState().setReplyingTo(message));
  // Lets the first read finish, so that the correction below comes as a change.
  await waitFor(() => expect(cache.isFetching()).toBe(0));
  await store('One, corrected');
  await waitFor(() => expect(result.current.replyingTo?.content).toBe('One, corrected'));
  act(() => useChatStore.getState().setEditingMessage(message));
  await store('One, from the phone');
  // Nothing has been typed yet, so the field follows the stored text.
  await waitFor(() => expect(result.current.text).toBe('One, from the phone'));
  act(() => result.current.setText('Two'));
  await store('One, from the phone again');
  // Once something is typed, a newer text from the server no longer replaces it.
  expect(result.current).toMatchObject({ editing: { id: 'a' }, text: 'Two' });
  await store(null);
  // Deleting the message ends the edit, since there is nothing left to save it to.
  await waitFor(() => expect(result.current).toMatchObject({ editing: null, text: '' }));
  // The typed words move to the store of unsaved words instead of vanishing with the edit.
  expect([...useUnsavedWords.getState().keys()]).toEqual(['Two']);
});

it('waits for a broadcast under way before its tab closes, instead of calling it unsent', async () => {
  const broadcast = held();
  stubBridge({ chatBroadcast: broadcast.call });
  const { result } = renderHook(() => useBroadcastDraft([]), withCache());
  act(() => {
    result.current.setSelected(new Set(['anna']));
    result.current.setBody('Closed on Monday');
  });
  act(() => void result.current.send());
  // Not awaited yet, because closing has to wait for the broadcast, which is answered only below.
  const closing = saveAllWindowEditors();
  const recipients = [{ recipient_user_id: 'anna', status: 'sent' }];
  await broadcast.answer({ success: true, data: { recipients } });
  // True means that nothing was left unsaved, so the tab may close.
  expect(await closing).toBe(true);
});

// The two cases differ only in the details of the failure. With NOT_SENT nobody can have received
// the text, so the recipients stay selected for another try. Without it some may have, and sending
// again could reach them twice, so they are blocked.
it.each([
  ['keeps the recipients of a broadcast that never left', { details: NOT_SENT }, ['anna'], []],
  ['locks those who may have received a broadcast', {}, [], ['anna']],
])('%s, and its text', async (_, failure, selected, blocked) => {
  stubBridge({
    chatBroadcast: async () => ({ success: false, error: 'fetch failed', ...failure }),
  });
  const { result } = renderHook(() => useBroadcastDraft([]), withCache());
  act(() => {
    result.current.setSelected(new Set(['anna']));
    result.current.setBody('Closed on Monday');
  });
  await act(() => result.current.send());
  expect([[...result.current.selected], [...result.current.blocked]]).toEqual([selected, blocked]);
  expect(result.current.error).toContain('nicht erreichbar');
  // Starting anew lifts the block but keeps the text, as nobody is known to have received it.
  if (blocked.length > 0) act(() => result.current.startNew());
  expect([result.current.body, result.current.blocked.size]).toEqual(['Closed on Monday', 0]);
});

it('begins a new message without the text that others have received', async () => {
  // Names only one of the two recipients, so what became of the other stays open.
  const recipients = [{ recipient_user_id: 'anna', status: 'sent' }];
  stubBridge({ chatBroadcast: async () => ({ success: true, data: { recipients } }) });
  const { result } = renderHook(() => useBroadcastDraft([]), withCache());
  act(() => {
    result.current.setSelected(new Set(['anna', 'ben']));
    result.current.setBody('Closed on Monday');
  });
  await act(() => result.current.send());
  // Ben is missing from the answer and is therefore listed as unknown, not as failed.
  expect(result.current.outcomes).toMatchObject([{ status: 'sent' }, { status: 'unknown' }]);
  act(() => result.current.startNew());
  // Anna has the text already, so it isn't offered again, unlike after a broadcast that failed as
  // a whole.
  expect(result.current.body).toBe('');
});

it('shows changes of messages before the server has responded, and takes back a refused one', async () => {
  const stored = ['a', 'b'].map((id) => ({ id, conversation_id: 'c', is_pinned: false }));
  // The deletion has a call of its own, so that it can be refused while the other changes are
  // still open.
  const [remove, other] = [held(), held()];
  stubBridge({
    // Returns a copy, so that changes to the shown messages can't reach what the server has
    // stored.
    chatGetMessages: async () => ({ success: true, data: structuredClone(stored) }),
    chatDeleteMessage: remove.call,
    chatTogglePinMessage: other.call,
    chatAddReaction: other.call,
    chatRemoveReaction: other.call,
  });
  const { result } = renderHook(
    () => ({
      messages: useMessages('c').messages,
      remove: useDeleteMessage('c').mutate,
      togglePin: useTogglePinMessage('c').mutate,
      react: useAddReaction('c').mutate,
      unreact: useRemoveReaction('c').mutate,
    }),
    withCache(),
  );
  // Reduces each message to its id, its pin and its reactions in one string.
  const shown = () =>
    result.current.messages.map(({ id, isPinned, reactions }) => [
      id,
      isPinned,
      reactions.map(({ emoji }) => emoji).join(''),
    ]);
  await waitFor(() => expect(shown()).toHaveLength(2));
  const [, second] = result.current.messages;
  // All five changes are made before any answer: a is deleted, b is pinned, two reactions are
  // added and one of them is removed.
  act(() => {
    result.current.remove('a');
    if (second) result.current.togglePin(second);
    for (const emoji of ['👍', '🔥']) result.current.react({ messageId: 'b', emoji });
    result.current.unreact({ messageId: 'b', emoji: '👍' });
  });
  // Nothing has been answered at this point, so what is shown comes from the changes alone.
  await waitFor(() => expect(shown()).toEqual([['b', true, '🔥']]));
  await remove.answer({ success: false, error: 'Refused' });
  // Only the deletion is undone, and a returns to its place above b. Going back to the whole list
  // from before the deletion would also have lost the pin and the reaction.
  await waitFor(() =>
    expect(shown()).toEqual([
      ['a', false, ''],
      ['b', true, '🔥'],
    ]),
  );
});
