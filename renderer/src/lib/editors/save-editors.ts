import { toast } from 'sonner';
import { friendlyError } from '@/lib/friendly-error';
import { paneOfTab } from '@/lib/tabs/tab-layout';
import { useLayoutStore } from '@/stores/layout-store';
import { allEditors, type Editor, holdsDraft } from './editor-registry';

/** The user can type on during a save; an editor that never gets clean counts as refusing. */
const MAX_PASSES = 5;

/** A second Ctrl+W joins the save that is running, instead of creating the row again. */
const running = new WeakMap<Editor, Promise<boolean>>();

/** The notices that say why an editor couldn't save. */
const refusals = new WeakMap<Editor, string>();

/** What has been discarded needs no saving any more. */
export function withdrawRefusals(editors: readonly Editor[]): void {
  for (const editor of editors) {
    const notice = refusals.get(editor);
    if (notice) toast.dismiss(notice);
  }
}

/** An editor throws its own refusals as plain errors; anything else is a technical failure. */
const sentenceOf = (error: unknown): string =>
  error instanceof Error && error.constructor === Error ? error.message : friendlyError(error);

async function attemptSave(editor: Editor): Promise<boolean> {
  try {
    await editor.save();
    return true;
  } catch (error) {
    const sentence = sentenceOf(error);
    // The id of `showErrorToast`: a failed write has been announced already.
    const id = `err:${sentence}`;
    toast.error(sentence, { id });
    refusals.set(editor, id);
    return false;
  }
}

function saveOnce(editor: Editor): Promise<boolean> {
  const save = running.get(editor) ?? attemptSave(editor).finally(() => running.delete(editor));
  running.set(editor, save);
  return save;
}

function reveal({ tabId }: Editor): void {
  if (tabId === null) return;
  const layout = useLayoutStore.getState();
  const pane = paneOfTab(layout, tabId);
  if (pane) layout.setActiveTab(pane.id, tabId);
}

/**
 * Saves a group of editors one after the other, since nested ones may write the same row. Returns
 * those that still hold a draft, and shows the tab of the first.
 */
export async function saveEditors(group: () => readonly Editor[]): Promise<Editor[]> {
  const refused = new Set<Editor>();
  const needsSave = (editor: Editor) => holdsDraft(editor) && !refused.has(editor);
  for (let pass = 0; pass < MAX_PASSES && group().some(needsSave); pass += 1) {
    for (const editor of group()) {
      if (needsSave(editor) && !(await saveOnce(editor))) refused.add(editor);
    }
  }
  const unsaved = group().filter(holdsDraft);
  if (unsaved[0]) reveal(unsaved[0]);
  return unsaved;
}

/** Returns whether nothing unsaved is left in this window. */
export const saveAllWindowEditors = async (): Promise<boolean> =>
  (await saveEditors(allEditors)).length === 0;
