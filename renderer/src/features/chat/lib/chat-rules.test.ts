/*
 * Checks the rules of the chat that work without a rendered component, from mentions and scrolling
 * to broadcasts and video formats. Tables of inputs and expected results cover the rules with many
 * cases; single tests cover order, identity and what happens after a retry.
 */
import type { ChatBroadcastRecipientResult, ConversationItem } from '@shared/chat/records';
import { beforeAll, describe, expect, it } from 'vitest';
import { showLanguage } from '@/i18n';
import { blockedRecipients, mergeOutcomes, outcomeOf } from './broadcast-outcomes';
import { directPeerId, resolveConversationName } from './conversation-name';
import { sortConversations } from './conversation-order';
import { canDeleteConversation } from './conversation-rights';
import { chatMediaPreviewLabel, describeDocument } from './media-labels';
import { deriveMentionedUserIds } from './mentions';
import { bubbleOf } from './message-payload';
import { formatTime } from './message-time';
import { decideOnScroll } from './scroll-rule';
import { shareById } from './share-by-id';
import { mergeTimeline } from './timeline';
import { classifyCaptureError, isSupportedVideoFile, pickVideoMimeType } from './video-recording';

// Labels such as `Yesterday` and `Sep 8` are compared as English text.
beforeAll(() => showLanguage('en'));

it.each([
  ['@anna lee hi', ['lee']],
  ['@Anna and @Anna', ['anna']],
  ['@Dr. Roth (Physio)!', ['roth']],
  ['@DrX Roth (Physio) @Zed @', []],
  ['@Anna Leemann, studio@anna.de', ['anna']],
  ['@Annabel, @Anna1 and me@anna.de', []],
])('finds the mentions in "%s"', (text, ids) => {
  const names = { anna: 'Anna', lee: 'Anna Lee', roth: 'Dr. Roth (Physio)', nameless: '' };
  const candidates = Object.entries(names).map(([userId, name]) => ({ userId, name }));
  expect(deriveMentionedUserIds(text, candidates)).toEqual(ids);
});

// With these sizes the lowest offset is 7111 - 1161 = 5950. At offset 0 older messages load only
// if the bottom was reached before, so a list that has just opened at its top loads nothing.
it.each([
  [0, false, { reachedBottom: false, setIsNearBottom: null, loadOlder: false }],
  [5950, false, { reachedBottom: true, setIsNearBottom: true, loadOlder: false }],
  [3498, true, { reachedBottom: true, setIsNearBottom: false, loadOlder: false }],
  [0, true, { reachedBottom: true, setIsNearBottom: false, loadOlder: true }],
])('decides a scroll to %i, bottom reached before: %s', (scrollTop, reached, decision) => {
  expect(
    decideOnScroll({ scrollTop, scrollHeight: 7111, clientHeight: 1161 }, reached, true),
  ).toEqual(decision);
});

// The limit for a bare time is 24 hours, not midnight: 09:00 on the day before is 23 hours ago and
// stays a time, while 07:00 is 25 hours ago and becomes `Yesterday`. Without an offset, these
// instants are read as local time, so the results don't depend on the time zone.
it.each([
  ['2026-09-17T07:00', '07:00'],
  ['2026-09-15T09:00', '09:00'],
  ['2026-09-15T07:00', 'Yesterday'],
  ['2026-09-14T23:00', 'Mon'],
  ['2026-09-08T12:00', 'Sep 8'],
  ['2025-09-16T12:00', 'Sep 16, 2025'],
  ['never', ''],
])('on Wednesday morning, labels %s as "%s"', (instant, label) => {
  expect(formatTime(instant, new Date('2026-09-16T08:00'))).toBe(label);
});

it.each([
  [{ title: ' ', participantIds: ['me', 'anna'] }, 'Anna', 'anna'],
  [{ title: ' Knee ', participantIds: ['anna', 'me'] }, 'Knee', 'anna'],
  [{ isGroup: true, participantIds: ['me', 'anna'] }, null, null],
  [{ participantIds: ['me', 'anna', 'echo'] }, 'Anna', null],
  [{ participantIds: ['me', 'echo'] }, null, 'echo'],
])('names %j', (conversation, name, peer) => {
  // For a person it doesn't know, this resolver returns the id, which must not pass as a name.
  // Alone with `echo`, the conversation has no name but still has a peer.
  expect(resolveConversationName(conversation, 'me', (id) => (id === 'anna' ? 'Anna' : id))).toBe(
    name,
  );
  expect(directPeerId(conversation, 'me')).toBe(peer);
});

// `team` has the oldest message and still comes first. `mixed` is newer, but a client takes part
// in it, so it is sorted with the others.
it('lists the team first, then the newest, and those without a message last', () => {
  const item = (id: string, lastMessageAt: string | null, ...others: string[]) =>
    ({
      id,
      lastMessageAt,
      participantIds: ['me', ...others],
    }) as Partial<ConversationItem> as ConversationItem;
  const list = [
    item('silent', null, 'client'),
    item('old', '2026-01-02', 'client'),
    item('mixed', '2026-01-03', 'staff', 'client'),
    item('team', '2026-01-01', 'staff'),
  ];
  expect(sortConversations(list, 'me', new Set(['staff'])).map(({ id }) => id)).toEqual([
    'team',
    'mixed',
    'old',
    'silent',
  ]);
});

// Two empty ids are equal and still don't make anyone the creator. Without a group, even an admin
// who created the conversation may not delete it.
it.each([
  [true, 'member', 'me', 'me', true],
  [true, 'admin', 'other', 'me', true],
  [true, undefined, 'other', 'me', false],
  [true, 'member', '', '', false],
  [false, 'admin', 'me', 'me', false],
] as const)(
  'deleting: group %s, role %s, by "%s", as "%s"',
  (isGroup, myRole, createdBy, currentUserId, may) => {
    expect(canDeleteConversation({ isGroup, myRole, createdBy, currentUserId })).toBe(may);
  },
);

// The loaded row has the bubble's client message id as its own id and no `tempId`; the failed
// bubble has to give way to it.
it('shows a failed bubble no more once the message that it became is loaded', () => {
  const bubble = bubbleOf({ conversationId: 'c', content: 'Hi', clientMessageId: 'm' }, 'me');
  const loaded = [{ ...bubble, id: 'm', tempId: null }];
  expect(mergeTimeline(loaded, [{ ...bubble, status: 'failed' }])).toEqual(loaded);
});

// `toBe` compares references: the row with id 2 moves from index 1 to 0 and must still be the old
// object, not its equal copy.
it('keeps the identity of rows when a list shifts', () => {
  const before = [{ id: 1 }, { id: 2 }];
  expect((shareById(before, [{ id: 2 }, { id: 3 }]) as object[])[0]).toBe(before[1]);
});

// The label of a voice message loses its emoji and a text its outer spaces. A document without a
// name gets one from its type, and a file extension only if the type reveals it.
it('labels attachments', () => {
  expect(chatMediaPreviewLabel('🎤 Voice message', 'audio/webm')).toBe('Voice message');
  expect(chatMediaPreviewLabel(' Look ', 'image')).toBe('Look');
  expect(chatMediaPreviewLabel('[media]', null)).toBe('[media]');
  expect(describeDocument(undefined, 'application/pdf', '')).toMatchObject({
    name: 'PDF document',
    fileName: 'download.pdf',
  });
  expect(describeDocument(undefined, 'document', '')).toMatchObject({
    name: 'Attachment',
    fileName: 'download',
  });
});

describe('a broadcast', () => {
  const row = (status: ChatBroadcastRecipientResult['status'], error_code?: string) => ({
    recipient_user_id: 'a',
    status,
    error_code,
  });
  const anna = { id: 'a', name: 'Anna' };

  // An unlisted code such as `odd` falls back to the general reason. Two rows for one recipient
  // leave the outcome unknown, even though one of them says `sent`.
  it.each([
    [[row('skipped', 'odd')], 'skipped', 'skipped', true],
    [[row('failed', 'lock_error')], 'failed', 'deliveryFailed', true],
    [[row('failed', 'commit_error')], 'unknown', 'deliveryUnknown', false],
    [[row('failed', 'check_failed')], 'unknown', 'checkFailed', false],
    [[row('skipped'), row('sent')], 'unknown', 'deliveryUnknown', false],
    [[], 'unknown', 'deliveryUnknown', false],
  ])('reads %j as %s', (rows, status, reasonKey, retryable) => {
    expect(outcomeOf(anna, rows)).toMatchObject({ status, reasonKey, retryable });
  });

  // Ben has no row and stays unknown. While he is unresolved, Anna is blocked as well, since she
  // has the message by now; he comes first because kept outcomes precede the new ones.
  it('keeps an unknown recipient on screen and blocked after the others were retried', () => {
    const first = [outcomeOf({ id: 'b', name: 'Ben' }, []), outcomeOf(anna, [row('skipped')])];
    expect([...blockedRecipients(mergeOutcomes(first, [outcomeOf(anna, [row('sent')])]))]).toEqual([
      'b',
      'a',
    ]);
  });
});

describe('video', () => {
  // A probe that throws has to count as unsupported instead of ending the search.
  it('falls back to WebM when the test for MP4 throws', () => {
    const choice = pickVideoMimeType((type) => {
      if (type.includes('mp4')) throw new Error('Unknown codec');
      return true;
    });
    expect(choice).toEqual({
      mimeType: 'video/webm;codecs=vp8,opus',
      extension: 'webm',
      isFallbackContainer: true,
    });
  });

  // A type, where there is one, decides alone: `clip` passes without an extension, and `a.mp4`
  // fails. The extension counts when the type is empty, in upper or lower case.
  it.each([
    ['clip', 'video/mp4', true],
    ['A.MOV', '', true],
    ['a.avi', '', false],
    ['a.mp4', 'video/x-msvideo', false],
  ])('accepts "%s" of type "%s": %s', (name, type, accepted) => {
    expect(isSupportedVideoFile({ name, type })).toBe(accepted);
  });

  // The same `NotFoundError` means a refusal when a camera is listed, and a missing device when
  // none is. Undefined is the count when the devices can't be listed.
  it.each([
    ['NotFoundError', 1, 'denied'],
    ['NotFoundError', 0, 'no-device'],
    ['NotReadableError', 1, 'busy'],
    ['Error', undefined, 'unknown'],
  ])('explains %s with %s cameras', (name, cameras, kind) => {
    expect(classifyCaptureError(new DOMException('', name), cameras)).toBe(kind);
  });
});
