/*
 * Checks that a failed write takes its own change off the pending list and leaves the later one.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { usePendingWrites } from './use-pending-writes';

it('takes back a change that could not be written, but not the one made after it', async () => {
  const { result } = renderHook(() => usePendingWrites<string>());
  const pending = () => result.current[0];
  const fails: (() => void)[] = [];
  // Each write stays open until its entry in fails is called, so the test decides which one
  // settles.
  const write = () => new Promise((_, reject) => fails.push(() => reject(new Error('No'))));
  for (const change of ['high', 'low']) act(() => void result.current[1](change, write));
  expect(pending()).toEqual(['high', 'low']);
  await act(async () => fails[0]?.());
  expect(pending()).toEqual(['low']);
});
