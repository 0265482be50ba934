/*
 * Runs the hook through its edges: what an unmount still sends, and which save errors outlast the
 * server's return.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { IpcError } from '@/lib/ipc';
import { useSyncStore } from '@/stores/sync-store';
import { useVersionedDraft } from './use-versioned-draft';

// The last column lists the expected calls of send: one call with draft 95 on base 90, or none.
it.each([
  ['saves what was typed', (_discard: () => void) => {}, [['95', '90']]],
  ['sends nothing after a discard', (discard: () => void) => discard(), []],
])('%s when its surroundings close', (_name, before, sent) => {
  const send = vi.fn(async () => {});
  const { result, unmount } = renderHook(() =>
    useVersionedDraft<string, string>({
      target: '90',
      problemOf: () => null,
      wordsOf: String,
      send,
    }),
  );
  act(() => result.current.change('95'));
  act(() => {
    before(result.current.discard);
    // The unmount calls send before it returns, so the calls can be checked without waiting.
    unmount();
  });
  expect(send.mock.calls).toEqual(sent);
});

it.each([
  ['an outage', new IpcError('fetch failed'), undefined],
  ['a change elsewhere', new IpcError('Conflict', { status: 409 }), expect.any(String)],
])('once the server is back, what failed because of %s reads %o', async (_name, failure, error) => {
  const send = () => Promise.reject(failure);
  const { result } = renderHook(() =>
    useVersionedDraft<string, string>({
      target: '90',
      problemOf: () => null,
      wordsOf: String,
      send,
    }),
  );
  act(() => result.current.change('95'));
  // The returned save never rejects; the failure is read from error.
  await act(() => result.current.save());
  expect(result.current.error).toEqual(expect.any(String));
  // Going offline and back clears the outage's error but keeps the conflict's, and the draft 95
  // survives both.
  act(() => useSyncStore.setState({ isOnline: false }));
  act(() => useSyncStore.setState({ isOnline: true }));
  expect([result.current.draft, result.current.error]).toEqual(['95', error]);
});
