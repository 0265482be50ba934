import { use } from 'react';
import { useEditorDirtyFlags } from '@/lib/editors/editor-registry';
import { EditorTabContext } from '@/lib/editors/editor-tab-context';

/**
 * Whether an editor of this tab holds what isn't stored yet, such as the dialog of a program's
 * entry. The server's newer version has to wait that long: it replaces the whole editor.
 */
export function useHasUnsavedInput(): boolean {
  const tabId = use(EditorTabContext) ?? '';
  return useEditorDirtyFlags(({ tabs }) => tabs[tabId] ?? false);
}
