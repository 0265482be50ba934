/*
 * Drives `ChatEventStream` through fake ports: `fetch` answers with prepared pages, `apply` notes
 * each event's number and whether it counted as history, and `save` records the cursors. Once the
 * prepared pages run out, `fetch` gives null, which ends a pass as incomplete.
 */
import { captureLog } from '@main/testing/captured-log';
import { expect, it, vi } from 'vitest';
import type { ChatCursors } from './cursor-file';
import { ChatEventStream, type StreamPorts } from './event-stream';

captureLog();

/**
 * Delivery numbers are ten times the user's, so a mix-up of the two cursors shows: event 9 has
 * delivery 90.
 */
const event = (seq: number) => ({ delivery_seq: seq * 10, user_seq: seq });
const page = (seqs: number[], hasMore = false) => ({
  events: seqs.map(event),
  hasMore,
  nextDeliverySeq: 0,
});

function streamAt(user: number | null, delivery = (user ?? 0) * 10) {
  return streamFrom({ delivery, user });
}

function streamFrom(stored: ChatCursors | null) {
  const applied: string[] = [];
  const fetch = vi.fn<StreamPorts['fetch']>(async () => null);
  const save = vi.fn<(cursors: ChatCursors) => void>();
  const apply: StreamPorts['apply'] = ({ user_seq }, isSilent) =>
    applied.push(`${user_seq}${isSilent ? ' silent' : ''}`);
  const stream = new ChatEventStream(stored, { fetch, apply, save });
  return { stream, applied, fetch, save };
}

it('heals a live gap from the cursor, steps over holes and applies each event once', async () => {
  const { stream, applied, fetch, save } = streamAt(5);
  fetch.mockResolvedValueOnce(page([6], true)).mockResolvedValueOnce(page([8, 9]));
  // Event 9 at cursor 5 is applied at once, but the user cursor stays at 5 for the fetch. The
  // pages then bring 6, 8 and 9: 7 is a hole to step over, and 9 is known already.
  stream.handleChatEventEnvelope(event(9));
  stream.handleChatEventEnvelope(event(9));
  await vi.waitFor(() => expect(applied).toEqual(['9', '6', '8']));
  expect(fetch.mock.calls.map(([after]) => after.user)).toEqual([5, 6]);
  stream.close();
  expect(save.mock.calls).toEqual([[{ delivery: 90, user: 9 }]]);
});

// With no user cursor, 900 counts as following 899, so there is no gap to fetch.
it('adopts the first number of a user whose events were never counted', () => {
  const { stream, fetch, save } = streamAt(null, 40);
  stream.handleChatEventEnvelope(event(900));
  stream.close();
  expect(fetch).not.toHaveBeenCalled();
  expect(save).toHaveBeenCalledWith({ delivery: 9000, user: 900 });
});

it('keeps history silent and unsaved until a pass has reached its end', async () => {
  const { stream, applied, fetch, save } = streamFrom(null);
  // More is promised, but the next fetch gives null, so the pass fails and the stream is still in
  // its history. Only the second pass reaches the end, which makes 3 news.
  fetch.mockResolvedValueOnce(page([1], true));
  await stream.syncMissedChatEvents();
  fetch.mockResolvedValueOnce(page([2])).mockResolvedValueOnce(page([3]));
  expect(save).not.toHaveBeenCalled();
  await stream.syncMissedChatEvents();
  await stream.syncMissedChatEvents();
  expect(applied).toEqual(['1 silent', '2 silent', '3']);
});

it('announces the first message of a user who had none when the application was closed', async () => {
  const firstRun = streamFrom(null);
  // Even an empty page is the end of the stream, so cursors of 0 and null are saved. Loaded again,
  // they differ from having none, and event 1 is no longer history.
  firstRun.fetch.mockResolvedValueOnce(page([]));
  await firstRun.stream.syncMissedChatEvents();
  const { stream, applied, fetch } = streamFrom(firstRun.save.mock.lastCall?.[0] ?? null);
  fetch.mockResolvedValueOnce(page([1]));
  await stream.syncMissedChatEvents();
  expect(applied).toEqual(['1']);
});

it.each([
  ['user', 5, event(5)],
  ['delivery', null, { delivery_seq: 50 }],
])('stops when a page leaves the %s cursor where it was', async (_, user, stale) => {
  const { stream, fetch } = streamAt(user, 50);
  // The same page comes back for every call and promises more, so without the check for progress
  // the pass would never end.
  fetch.mockResolvedValue({ ...page([], true), events: [stale] });
  await stream.syncMissedChatEvents();
  expect(fetch).toHaveBeenCalledOnce();
});

it('drops a page that arrives after the sign-out', async () => {
  const { stream, applied, fetch } = streamAt(5);
  fetch.mockResolvedValueOnce(page([6]));
  const pass = stream.syncMissedChatEvents();
  // Closes while the page is still on its way; event 6 must not be applied after that.
  stream.close();
  await pass;
  expect(applied).toEqual([]);
});
