/*
 * Checks that a selection loses those who are gone, but stays whole while the list of people is
 * empty.
 */
import { renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { useRemaining } from './use-remaining';

it.each([
  ['once somebody is gone', ['a', 'c'], ['a']],
  ['while nobody is read', [], ['a', 'b']],
])('keeps of a selection those who are there, %s', (_, people, left) => {
  // Made outside the hook's callback, so its inputs stay the same between renders.
  const [selected, there] = [new Set(['a', 'b']), people.map((id) => ({ id }))];
  const { result } = renderHook(() => useRemaining(selected, there));
  expect([...result.current]).toEqual(left);
});
