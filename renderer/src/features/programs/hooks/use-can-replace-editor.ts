import { use } from 'react';
import { useEditorDirtyFlags } from '@/lib/editors/editor-registry';
import { EditorTabContext } from '@/lib/editors/editor-tab-context';

/**
 * Whether the server's newer version can take the place of the editor now. It waits while an editor
 * of this tab holds what isn't stored yet, such as the dialog of a program's entry. As long as there
 * is none, typing doesn't render the caller again.
 */
export function useCanReplaceEditor(isNewer: boolean): boolean {
  const tabId = use(EditorTabContext) ?? '';
  return useEditorDirtyFlags(({ tabs }) => isNewer && !tabs[tabId]);
}
