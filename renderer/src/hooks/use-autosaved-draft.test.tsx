import { act, fireEvent, render } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import type { AutosavedDraft } from '@/lib/editors/autosaved-draft';
import { ViewActivity } from '@/lib/query/view-activity';
import { useAutosavedDraft } from './use-autosaved-draft';

const write = vi.fn(async () => {});
let draft: AutosavedDraft<string>;

function Editor() {
  const target = { delayMs: 60_000, write, refresh: async () => {}, fingerprint: String };
  ({ draft } = useAutosavedDraft('plan', { value: 'stored', readAt: 0 }, () => target));
  return null;
}

const page = (isShown: boolean) => (
  <ViewActivity active={isShown}>
    <Editor />
  </ViewActivity>
);

it('saves before the same record can be edited in another window or tab', async () => {
  const { rerender } = render(page(true));
  act(() => draft.edit(() => 'first'));
  fireEvent.blur(window);
  await vi.waitFor(() => expect(write).toHaveBeenLastCalledWith('first', 'stored'));
  act(() => draft.edit(() => 'second'));
  rerender(page(false));
  await vi.waitFor(() => expect(write).toHaveBeenLastCalledWith('second', 'first'));
});
