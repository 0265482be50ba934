import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { AutosavedDraft } from './autosaved-draft';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

function loadedDraft() {
  const write = vi.fn(async (_value: string, _saved: string) => {});
  const draft = new AutosavedDraft({
    delayMs: 600,
    write,
    fingerprint: String,
  });
  draft.receive('a', Date.now());
  return { draft, write, type: (letter: string) => draft.edit((text) => text + letter) };
}

it('saves a burst once, and what is typed during that save afterwards', async () => {
  const { draft, write, type } = loadedDraft();
  write.mockImplementationOnce(async () => type('d'));
  type('b');
  await vi.advanceTimersByTimeAsync(500);
  type('c');
  await vi.advanceTimersByTimeAsync(600);
  expect(draft.getState().isDirty).toBe(true);
  await vi.advanceTimersByTimeAsync(600);
  expect(write.mock.calls).toEqual([
    ['abc', 'a'],
    ['abcd', 'abc'],
  ]);
  expect(draft.getState().isDirty).toBe(false);
});

it('lets neither a newer row nor a stale query undo an edit', async () => {
  const { draft, type } = loadedDraft();
  const before = Date.now();
  type('b');
  draft.receive('other', before);
  await vi.advanceTimersByTimeAsync(600);
  draft.receive('a', before);
  expect(draft.getState().value).toBe('ab');
  draft.receive('newer', Date.now());
  expect(draft.getState().value).toBe('newer');
});

it('stays dirty after a failed save, and a discard cancels the queued retry', async () => {
  const { draft, write, type } = loadedDraft();
  write.mockRejectedValueOnce(new Error('full'));
  type('b');
  await expect(draft.flush()).rejects.toThrow('full');
  expect(draft.getState()).toMatchObject({ value: 'ab', isDirty: true });
  const retry = draft.flush();
  draft.discard();
  await retry;
  expect(write).toHaveBeenCalledTimes(1);
  expect(draft.getState()).toEqual({ value: 'a', isDirty: false, saveError: null });
});

it('tells a figure that is not saved yet, and nothing else of its record', () => {
  const draft = new AutosavedDraft({ delayMs: 600, write: vi.fn(), fingerprint: String });
  draft.receive({ name: 'Muskelaufbau', days: [{ key: 'root', water: 2 }] }, Date.now());
  draft.edit((plan) => ({ ...plan, days: [{ key: 'root', water: 2.5 }] }));
  expect(draft.words()).toBe('2,5');
});
