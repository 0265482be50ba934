import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useVersionedDraft } from './use-versioned-draft';

it.each([
  ['saves what was typed', (_discard: () => void) => {}, [['95', '90']]],
  ['sends nothing after a discard', (discard: () => void) => discard(), []],
])('%s when its surroundings close', (_name, before, sent) => {
  const send = vi.fn(async () => {});
  const { result, unmount } = renderHook(() =>
    useVersionedDraft<string, string>({ target: '90', problemOf: () => null, send }),
  );
  act(() => result.current.change('95'));
  act(() => {
    before(result.current.discard);
    unmount();
  });
  expect(send.mock.calls).toEqual(sent);
});
