/*
 * Replays a series of offers against the hook and counts the choices it makes; the first render
 * offers nothing.
 */
import { renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useOnlyChoice } from './use-only-choice';

it('chooses the only one as soon as it is there, again after a reset, and never among several', () => {
  const choose = vi.fn();
  const offer = (chosen: string | null, ...ids: string[]) => ({ chosen, ids });
  const { rerender } = renderHook(
    ({ chosen, ids }) =>
      useOnlyChoice(
        ids.map((id) => ({ id })),
        chosen,
        choose,
      ),
    { initialProps: offer(null) },
  );
  // The second offer is already chosen, the third clears that choice and so triggers it again, and
  // the last has two candidates.
  for (const next of [offer(null, 'a'), offer('a', 'a'), offer(null, 'a'), offer(null, 'b', 'c')])
    rerender(next);
  expect(choose.mock.calls).toEqual([['a'], ['a']]);
});
