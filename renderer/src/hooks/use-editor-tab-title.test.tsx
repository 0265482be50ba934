/*
 * Shows a tab that first has its opener's placeholder title and then the name that the hook gives
 * it.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { EditorTabContext } from '@/lib/editors/editor-tab-context';
import { openTab, useLayoutStore } from '@/stores/layout-store';
import { useEditorTabTitle } from './use-editor-tab-title';

it('keeps the name of a tab that is opened again by the same button', () => {
  const request = { id: 'plan', type: 'workout-template', params: {}, title: 'Opening …' } as const;
  openTab(request);
  renderHook(() => useEditorTabTitle('Kim · Strength'), {
    wrapper: ({ children }) => <EditorTabContext value="plan">{children}</EditorTabContext>,
  });
  // Neither the tab's id nor the name changes here, so the hook's effect can run again only
  // through the tab's `params`.
  act(() => openTab(request));
  expect(useLayoutStore.getState().tabs.plan?.title).toBe('Kim · Strength');
});
