/*
 * Defines what a library with one tab per template has to provide, and opens its two sorts of tab.
 * Both functions take the tab type from the library's data, so they work for any kind without a
 * branch.
 */
import type { TabErrand } from '@shared/bridge/members/tabs';
import type { ParseKeys } from 'i18next';
import type { LibraryTemplates } from '@/hooks/use-library-templates';
import { LIBRARIES, type LibraryEntity } from '@/lib/library/library-kinds';
import { screenTab } from '@/lib/tabs/tab-requests';
import type { TabType } from '@/lib/tabs/tab-types';
import { openTab } from '@/stores/layout-store';
import type { IconName } from '../ui/uicon';
import type { LibraryItem } from './library-items';

export interface PlainTemplate extends LibraryItem {
  readonly updatedAt: string | null;
}

/** A library whose templates are single rows, each edited in a tab of its own. */
export interface PlainLibrary<E extends LibraryEntity, Item extends PlainTemplate>
  extends LibraryTemplates<E, Item> {
  /** The group of its texts. */
  readonly words: 'habits' | 'nutrition' | 'phases' | 'supplements';
  readonly icon: IconName;
  readonly editorTab: TabType;
}

export function openLibraryList<E extends LibraryEntity, Item extends PlainTemplate>(
  { kind, words }: PlainLibrary<E, Item>,
  errand?: TabErrand,
): void {
  // The `ParseKeys` type makes the compiler check that each value of `words` has such a text:
  // 'habits' gives 'habits.list.title'.
  const title: ParseKeys = `${words}.list.title`;
  openTab(screenTab(LIBRARIES[kind].listTab, title), errand);
}

/**
 * The id joins tab type and template id, so template '7' gets a different tab id for each editor
 * type. A missing name becomes an empty title.
 */
export const openTemplateEditor = (
  { editorTab: type }: { readonly editorTab: TabType },
  { id, name }: { readonly id: string; readonly name?: string | null },
) => openTab({ id: `${type}-${id}`, type, params: { templateId: id }, title: name ?? '' });
