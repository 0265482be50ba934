/*
 * Checks that `useAutosavedDraft` saves without waiting for its pause, and that words it can't
 * save are offered to their user. The pause is a minute long and no test sits it out, so the
 * writes seen come from a blur, a hidden view or an unmount.
 */
import { act, fireEvent, render } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import type { AutosavedDraft } from '@/lib/editors/autosaved-draft';
import { ViewActivity } from '@/lib/query/view-activity';
import { useUnsavedWords } from '@/stores/unsaved-words';
import { stubBridge } from '@/test/page-bridge';
import { useAutosavedDraft } from './use-autosaved-draft';

const write = vi.fn(async () => {});
let draft: AutosavedDraft<string>;

function Editor() {
  const target = { delayMs: 60_000, write, fingerprint: String };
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
  // The second argument has moved on from 'stored' to 'first', because the save on blur became the
  // new base.
  await vi.waitFor(() => expect(write).toHaveBeenLastCalledWith('second', 'first'));
});

it('offers what can no longer be saved when its editor goes, as with a plan that was deleted', async () => {
  stubBridge();
  const { unmount } = render(page(true));
  act(() => draft.edit(() => 'Half a thought'));
  write.mockRejectedValueOnce(Object.assign(new Error('Gone'), { status: 404 }));
  unmount();
  // Polled, as the failed write settles only after `unmount` has returned.
  await vi.waitFor(() =>
    expect([...useUnsavedWords.getState().keys()]).toEqual(['Half a thought']),
  );
});
