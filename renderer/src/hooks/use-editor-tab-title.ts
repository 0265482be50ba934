import { useContext, useEffect } from 'react';
import { DetachedTabTitleContext, EditorTabContext } from '@/lib/editors/editor-tab-context';
import type { Id } from '@/lib/query/keys/key';
import { getWindowMode } from '@/lib/tabs/window-mode';
import { useLayoutStore } from '@/stores/layout-store';
import { useLookupStore } from '@/stores/lookup-store';

const MAX_TITLE_LENGTH = 512;
// biome-ignore lint/suspicious/noControlCharactersInRegex: a window title must not contain them
const CONTROL_CHARACTERS = /[\u0000-\u001f\u007f]/g;

/**
 * Names the caller's tab. Pass the saved name of what it shows, never one that is being typed, and
 * whose it is: several clients have a plan, a session or a contract of one name.
 */
export function useEditorTabTitle(persistedTitle: string | null | undefined, clientId?: Id): void {
  const tabId = useContext(EditorTabContext);
  const publishDetached = useContext(DetachedTabTitleContext);
  const client = useLookupStore(({ getDisplayName }) => getDisplayName(clientId ?? ''));
  const name = persistedTitle?.replace(CONTROL_CHARACTERS, ' ').trim();
  const title = name && [client, name].filter(Boolean).join(' · ').slice(0, MAX_TITLE_LENGTH);
  const params = useLayoutStore((layout) => layout.tabs[tabId ?? '']?.params);
  // biome-ignore lint/correctness/useExhaustiveDependencies: reopening the tab brings new params and the opener's placeholder title
  useEffect(() => {
    if (tabId === null || !title) return;
    (publishDetached ?? useLayoutStore.getState().setTabTitle)(tabId, title);
  }, [tabId, title, publishDetached, params]);
}

/** The type of the caller's tab, also in a popped-out window. */
export function useEditorTabType(): string | undefined {
  const tabId = useContext(EditorTabContext);
  const type = useLayoutStore((layout) => layout.tabs[tabId ?? '']?.type);
  const mode = getWindowMode();
  return mode.isDetached && mode.tabId === tabId ? mode.tabType : type;
}

export type PlanEditorMode = 'template' | 'plan';

/** A plan editor names its own tab only, not a client's workspace that it is embedded in. */
export function usePlanEditorTabTitle(
  domain: 'workout' | 'nutrition' | 'supplement',
  mode: PlanEditorMode,
  title: string | null | undefined,
  clientId?: Id,
): void {
  useEditorTabTitle(useEditorTabType() === `${domain}-${mode}` ? title : undefined, clientId);
}
