/*
 * Opens a tab with params in the real layout store and mounts the hook twice inside that tab's
 * context. The params outlive a mount while the hook's state does not, so the second mount shows
 * what the store still holds.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { EditorTabContext } from '@/lib/editors/editor-tab-context';
import { useLayoutStore } from '@/stores/layout-store';
import { useStateFromParams } from './use-state-from-params';

it('starts from what the tab was opened with, until the user changes that', () => {
  const id = 'task-board';
  useLayoutStore.getState().openTab({ id, type: id, title: '', params: { list: 'Overdue' } });
  const show = () =>
    renderHook(
      () => {
        const params = useLayoutStore(({ tabs }) => tabs[id]?.params ?? {});
        return useStateFromParams(params, ({ list = 'All' }) => ({ list }));
      },
      { wrapper: ({ children }) => <EditorTabContext value={id}>{children}</EditorTabContext> },
    );
  const { result, unmount } = show();
  expect(result.current[0]).toEqual({ list: 'Overdue' });
  act(() => result.current[1]({ list: 'Mine' }));
  expect(result.current[0]).toEqual({ list: 'Mine' });
  unmount();
  // `change` made the tab forget its params, so neither "Overdue" nor the unmounted "Mine"
  // returns.
  expect(show().result.current[0]).toEqual({ list: 'All' });
});
