import type { LostWords } from '@shared/bridge/members/page-storage';
import { joinFacts } from '@shared/text/join-facts';
import { formatDate } from '@/lib/format';
import { shownTab } from '@/stores/layout-store';
import { allEditors, type Editor, holdsDraft } from './editor-registry';

let noted: LostWords = {};

/** Into whose record a text was typed, and on which day; one that is known already keeps both. */
export const whereTyped = (text: string, name: string | null | undefined): string =>
  noted[text] ?? joinFacts(name, formatDate(new Date()));

/** By the text itself. */
export function unsavedTexts(editors: readonly Editor[] = allEditors()): LostWords {
  const texts = editors.flatMap((editor) => {
    const text = holdsDraft(editor) && editor.recovery?.getDraft();
    return text ? [[text, whereTyped(text, shownTab(editor.tabId ?? '')?.title)] as const] : [];
  });
  noted = Object.fromEntries(texts);
  return noted;
}
