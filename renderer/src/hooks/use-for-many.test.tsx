/*
 * Runs `useForMany` in a bare hook with writers that record names in an array, so that who was
 * written can be compared with who was listed. The hook remembers between runs who is left, so the
 * order of the `run` calls matters.
 */
import { act, renderHook } from '@testing-library/react';
import { beforeAll, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { saveAllWindowEditors } from '@/lib/editors/save-editors';
import { WordedError } from '@/lib/friendly-error';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { useForMany } from './use-for-many';

signedIn();
beforeAll(() => showLanguage('en'));

const items = ['Ann', 'Ben', 'Cem', 'Dee'].map((name) => ({ id: name, name }));

it('names those for whom it failed, and tries again for them alone', async () => {
  const onClose = vi.fn();
  const { result } = renderHook(() => useForMany({ items, onClose }), withCache());
  const written: string[] = [];
  const run = (failing: readonly string[]) => {
    async function write({ name }: (typeof items)[number]): Promise<void> {
      // Recorded before the throw, so a failed attempt counts as written too.
      written.push(name);
      if (failing.includes(name)) throw new WordedError('No contract.');
    }
    return act(() => result.current.run({ write, entities: [], done: String }));
  };

  await run(['Ben', 'Dee']);
  // Both errors have the same text, so the two names share one sentence.
  expect(result.current.failure).toBe('Failed for Ben, Dee: No contract.');
  expect(onClose).not.toHaveBeenCalled();

  // Emptied in place, since `write` pushes to this very array. What it holds afterwards comes from
  // the second run alone.
  written.length = 0;
  await run([]);
  expect(written).toEqual(['Ben', 'Dee']);
  expect(onClose).toHaveBeenCalledWith([]);
});

it('means whoever is listed when it begins, also if the list came late', async () => {
  const [ann, ...others] = items;
  const { result, rerender } = renderHook(
    (listed: typeof items) => useForMany({ items: listed, onClose: vi.fn() }),
    { ...withCache(), initialProps: ann ? [ann] : [] },
  );
  // Nothing has run yet, so the hook still follows `items`: Ben, Cem and Dee are written, Ann is
  // not.
  rerender(others);
  const write = vi.fn(async (_item: object) => undefined);
  await act(() => result.current.run({ write, entities: [], done: String }));
  expect(write.mock.calls.flat()).toEqual(others);
});

it('is finished before the window closes, also for whoever was half done', async () => {
  const { result } = renderHook(() => useForMany({ items, onClose: vi.fn() }), withCache());
  const written: string[] = [];
  await act(async () => {
    async function write({ name }: (typeof items)[number]): Promise<void> {
      await new Promise((resolve) => setTimeout(resolve, 5));
      written.push(name);
    }
    const running = result.current.run({ write, entities: [], done: String });
    // Asked while the 5 ms writes are still pending. It may only resolve once all four names are
    // recorded.
    expect(await saveAllWindowEditors()).toBe(true);
    expect(written).toHaveLength(items.length);
    await running;
  });
});
