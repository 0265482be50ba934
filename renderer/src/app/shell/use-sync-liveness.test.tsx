/*
 * Tests what `useSyncLiveness` does in a window: the online indicator and the notices about
 * refused writes, and finally the poll that counts waiting changes. A stubbed bridge plays the
 * main process, and the results are read from the stores or from a spy on `toast.error`. The
 * stores are shared by all tests here, so a test that leaves words in one empties it at its end.
 */
import { renderHook, waitFor } from '@testing-library/react';
import { toast } from 'sonner';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { useKBDeadLetterToasts } from '@/features/knowledge-base/hooks/use-kb-dead-letter-toasts';
import { i18n } from '@/i18n';
import { tableWords } from '@/lib/labels/table-words';
import { useLookupStore } from '@/stores/lookup-store';
import { useSyncStore } from '@/stores/sync-store';
import { offerLostWords, putWordsAway, useUnsavedWords } from '@/stores/unsaved-words';
import { stubBridge } from '@/test/page-bridge';
import { PENDING_COUNT_POLL_MS, usePendingCountPoll } from '../use-pending-count-poll';
import { useSyncLiveness } from './use-sync-liveness';

// Spies on `navigator` and `toast`, and the fake clock, would otherwise reach into the next test.
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

describe('the online indicator', () => {
  it('trusts only a successful probe, repeated when the window comes to the front', async () => {
    const checkConnectivity = vi.fn(async () => ({ success: true, data: true }));
    stubBridge({ checkConnectivity });
    // Starting from offline, only the probe can make the next expectation true.
    useSyncStore.getState().setOnline(false);
    renderHook(useSyncLiveness);
    await waitFor(() => expect(useSyncStore.getState().isOnline).toBe(true));

    // Only one call fails; the probe after it succeeds again.
    checkConnectivity.mockRejectedValueOnce(new Error('gone'));
    window.dispatchEvent(new Event('focus'));
    await waitFor(() => expect(useSyncStore.getState().isOnline).toBe(false));

    // A server on this machine responds without a network link.
    vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
    window.dispatchEvent(new Event('offline'));
    await waitFor(() => expect(useSyncStore.getState().isOnline).toBe(true));
  });

  it('believes the latest probe, not one that has hung since before it', async () => {
    // The promise's executor runs at once and puts the real `reject` in the place of this empty
    // function.
    let fail = (_: Error) => {};
    const checkConnectivity = vi.fn(async () => ({ success: true, data: true }));
    checkConnectivity.mockReturnValueOnce(new Promise((_, reject) => (fail = reject)));
    stubBridge({ checkConnectivity });
    useSyncStore.getState().setOnline(false);
    renderHook(useSyncLiveness);
    // Starts a second probe while the first still hangs; its success has to stand when the first
    // fails afterwards.
    window.dispatchEvent(new Event('online'));
    await waitFor(() => expect(useSyncStore.getState().isOnline).toBe(true));
    fail(new Error('timeout'));
    // Gives the late failure time to pass through the hook; without this wait the expectation
    // would hold even if the failure did count.
    await new Promise((resolve) => setTimeout(resolve));
    expect(useSyncStore.getState().isOnline).toBe(true);
  });

  it('notices within seconds that the server is back', async () => {
    vi.useFakeTimers();
    const checkConnectivity = vi.fn(async () => ({ success: true, data: true }));
    checkConnectivity.mockRejectedValueOnce(new Error('gone'));
    stubBridge({ checkConnectivity });
    renderHook(useSyncLiveness);
    // Advancing by nothing still lets the pending promises of the first probe settle.
    await vi.advanceTimersByTimeAsync(0);
    expect(useSyncStore.getState().isOnline).toBe(false);
    // After a failure the next probe is due in 5000 ms, not in the 20000 ms that follow a success.
    await vi.advanceTimersByTimeAsync(5000);
    expect(useSyncStore.getState().isOnline).toBe(true);
  });
});

describe('a write that the server refused for good', () => {
  const letter = { table: 'client_notes', id: 'n', operation: 'update', message: '', code: 'X' };
  // Stands for the main process's store of refused writes. `splice(0)` empties it on reading, so
  // each letter is handed out once.
  const letters: object[] = [];
  const takeDeadLetters = async () => ({ success: true, data: letters.splice(0) });
  const reportOf = (table: string, reason: string) =>
    i18n.t('sync.writeDroppedOf', { record: tableWords.label(i18n.t, table), reason });
  let shown: ReturnType<typeof vi.spyOn>;
  beforeEach(() => {
    // The fake clock also governs `Date.now()`, by which the hook measures the time between
    // repeated notices.
    vi.useFakeTimers();
    shown = vi.spyOn(toast, 'error').mockReturnValue(1);
  });

  // Mounts the hook and returns a function that refuses one write: it stores the letter, sends the
  // event and lets the resulting promises settle.
  function listen(members: object = {}) {
    const bridge = stubBridge({ takeDeadLetters, ...members });
    renderHook(useSyncLiveness);
    return (more: object = {}) => {
      letters.push({ ...letter, ...more });
      // The event lacks the permission reason that the stored letter may have, so a notice with
      // the right reason proves that the hook took the letter and did not rely on the event.
      bridge.send('onSyncDeadLetter', { ...letter, ...more, permissionReason: null });
      return vi.advanceTimersByTimeAsync(0);
    };
  }

  it('is reported once per burst, with the message for its reason', async () => {
    // Diagnosis fails on every call here, which must not keep a notice from being shown.
    const observeSyncDiagnosis = vi.fn().mockRejectedValue(new Error('No diagnosis'));
    const refuse = listen({ observeSyncDiagnosis });
    await refuse({ permissionReason: 'unauthorized' });
    // 2999 ms after the first notice the same write is still within the 3000 ms of a burst, so the
    // second refusal stays silent.
    vi.advanceTimersByTime(2999);
    await refuse();
    expect(shown).toHaveBeenCalledTimes(1);
    expect(shown.mock.calls[0]?.[0]).toBe(reportOf('client_notes', i18n.t('errors.forbidden')));
    // Another id is another write, so it is shown despite the burst.
    await refuse({ id: 'another' });
    // Now exactly 3000 ms have passed since the first notice. The silent refusal did not extend
    // the burst, so the next one is shown as the third.
    vi.advanceTimersByTime(1);
    await refuse();
    expect(shown).toHaveBeenCalledTimes(3);
    expect(observeSyncDiagnosis).toHaveBeenCalledTimes(3);
  });

  it.each([
    [{ code: 'validation_error', message: 'content: too long' }, 'errors.validation'],
    [{ code: 'conflict_not_found', message: 'No row' }, 'errors.notFound'],
    [{ code: 'http_403', message: 'chat/not_yours' }, 'errors.forbidden'],
    [{ code: 'VERSION_CONFLICT', message: 'The program has changed' }, 'errors.conflict'],
  ] as const)('names the reason that its code stands for: %j', async (refusal, key) => {
    await listen()(refusal);
    expect(shown.mock.calls[0]?.[0]).toBe(reportOf('client_notes', i18n.t(key)));
  });

  it('says once whose record it was, and of which day', async () => {
    const about = 'Felix Seidel';
    useLookupStore.getState().updateProfile({ id: 'f', first_name: 'Felix', last_name: 'Seidel' });
    await listen()({ about, clientId: 'f', changedAt: '2027-06-01T10:00:00.000Z' });
    expect(shown.mock.calls[0]?.[0]).toContain('· Felix Seidel · 01.06.2027:');
    // Splitting at the name gives two parts only if the name occurs exactly once.
    expect(shown.mock.calls[0]?.[0].split(about)).toHaveLength(2);
  });

  it('names all whose records were refused for as long as nobody has closed that line', async () => {
    const refuse = listen();
    useLookupStore.getState().updateProfile({ id: 'e', first_name: 'Emil', last_name: 'Brandt' });
    await refuse({ id: 'a', about: 'Zinc · Emil Brandt', clientId: 'e' });
    // With a single record there is no summary yet, just the notice itself.
    expect(shown).toHaveBeenCalledTimes(1);
    // Without a client id no profile gives a name, so the summary falls back to `about`.
    await refuse({ id: 'b', about: 'Dirk Arnold' });
    await refuse({ id: 'c', about: 'Iron · Emil Brandt', clientId: 'e' });
    // Three records were refused, but two of them are Emil Brandt's, and the summary names each
    // client once.
    const records = 'Emil Brandt, Dirk Arnold';
    expect(shown).toHaveBeenLastCalledWith(
      i18n.t('sync.writesDropped', { records }),
      expect.objectContaining({ duration: Number.POSITIVE_INFINITY }),
    );
  });

  it('leaves its author what was typed on within the same burst, too', async () => {
    const refuse = listen();
    await refuse({ text: 'Half' });
    // Same table, id and operation, and no time has passed: as a notice this would be dropped as a
    // repeat, but the words are offered before that check.
    await refuse({ text: 'Half a thought' });
    expect([...useUnsavedWords.getState().keys()]).toEqual(['Half', 'Half a thought']);
    useUnsavedWords.setState(new Map(), true);
  });

  it('leaves its author the words, for as long as they need', async () => {
    const observeSyncDiagnosis = vi.fn();
    await listen({ observeSyncDiagnosis })({ text: 'Half a thought' });
    // The default `[]` lets an empty store fail at the expectation below instead of throwing here.
    const [[words, offer] = []] = useUnsavedWords.getState();
    expect(words).toBe('Half a thought');
    // The words leave the store when their notices have been put away, and that is what reports
    // the dismissal.
    for (const notice of offer?.notices ?? []) putWordsAway('Half a thought', notice);
    expect(useUnsavedWords.getState()).toEqual(new Map());
    expect(observeSyncDiagnosis).toHaveBeenLastCalledWith(
      expect.objectContaining({ stage: 'dismissed' }),
    );
  });

  it('gives the reason, once, for words that were kept before a window had opened', async () => {
    // The words are already on offer without a reason when the letter about them arrives; the
    // result has to be one notice, not two.
    offerLostWords('Half a thought', 'Felix Seidel');
    await listen()({ text: 'Half a thought', about: 'Felix Seidel' });
    const { notices } = useUnsavedWords.getState().get('Half a thought') ?? {};
    expect(notices).toEqual([expect.stringContaining('· Felix Seidel')]);
    useUnsavedWords.setState(new Map(), true);
  });

  it('is reported by a window that opens only afterwards', async () => {
    // No event is sent for this letter, so only the hook's own look on mounting can find it.
    letters.push(letter);
    listen();
    await vi.advanceTimersByTimeAsync(0);
    expect(shown).toHaveBeenCalledTimes(1);
  });

  it('is worded by the screen that shows such records while that is open, with the same reason', async () => {
    const refusal = { table: 'kb_assignments', code: 'permission_denied', about: 'Lukas Adler' };
    const refuse = listen();
    // While this hook is mounted, its wording must replace the general notice, not come on top of
    // it.
    const { unmount } = renderHook(useKBDeadLetterToasts);
    // The event has the server's reason; that the client is lost is found out on taking it.
    await refuse({ ...refusal, permissionReason: 'client_lost' });
    const reason = `Lukas Adler: ${i18n.t('sync.unsent.reasonClientLost')}`;
    const ofScreen = i18n.t('kb.refused.kb_assignments', { reason });
    expect(shown).toHaveBeenCalledTimes(1);
    expect(shown.mock.calls[0]?.[0]).toBe(ofScreen);
    unmount();
    // With the screen gone, the general notice takes over. A different id keeps this apart from
    // the earlier refusal.
    await refuse({ ...refusal, id: 'another' });
    expect(shown).toHaveBeenCalledTimes(2);
    expect(shown.mock.calls[1]?.[0]).toContain(i18n.t('errors.forbidden'));
  });
});

it('keeps the last count of waiting changes when it cannot be read', async () => {
  vi.useFakeTimers();
  // The first reading gives 7 waiting changes, 2 of them unsent; the second fails and must leave
  // both numbers as they are.
  const answers = [
    { success: true, data: { total: 7, bySource: { outbox: 5, unsent: 2 } } },
    { success: false },
  ];
  const getMutationQueueCount = vi.fn(async () => answers.shift());
  stubBridge({ getMutationQueueCount });
  const { rerender } = renderHook(usePendingCountPoll, { initialProps: true });
  await vi.advanceTimersByTimeAsync(PENDING_COUNT_POLL_MS);
  expect(getMutationQueueCount).toHaveBeenCalledTimes(2);
  // Passing `false` stops the polling, so another full interval adds no third call.
  rerender(false);
  await vi.advanceTimersByTimeAsync(PENDING_COUNT_POLL_MS);
  expect(getMutationQueueCount).toHaveBeenCalledTimes(2);
  expect(useSyncStore.getState()).toMatchObject({ pendingCount: 7, unsentCount: 2 });
});
