/*
 * Draws a library's folders as a tree with their templates, or a flat list while a search is
 * active. Choosing a folder writes it to the shared navigation store and then tells the caller to
 * open the list page, so sidebar and list follow the same folder. Which folders are open is local
 * state, kept until the account or the kind changes. Templates come either from one query per open
 * folder, if there is a `source`, or from `items`, sorted into folders here. Menus, forms and drag
 * and drop come from `useTemplateFolders`.
 */
import type { LibraryKind } from '@shared/library/template-folders';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { PageNavigationState } from '@/hooks/use-paged-entity';
import { folderOf, folderPath, ROOT, subfoldersOf } from '@/lib/library/folder-tree';
import type { LibraryEntity } from '@/lib/library/library-kinds';
import { useAuthStore } from '@/stores/auth-store';
import {
  libraryIdentity,
  navigateTemplateLibrary,
  useLibraryListActive,
  useLibraryNavigation,
} from '@/stores/library-store';
import { GlyphButton } from '../ui/glyph-button';
import { FolderItems, type LibrarySidebarSource } from './folder-items';
import { FolderNode } from './folder-node';
import { type LibraryItem, LibraryItems } from './library-items';
import { LibraryRow } from './library-row';
import { useTemplateFolders } from './use-template-folders';

export interface TemplateLibrarySidebarProps<E extends LibraryEntity, Item extends LibraryItem> {
  kind: LibraryKind;
  /** With it, every expanded folder queries its own page of templates. */
  source?: LibrarySidebarSource<E, Item>;
  /** The search results; without a `source`, all templates. */
  items: readonly Item[];
  /** The pager of `items`. */
  paging?: PageNavigationState | undefined;
  /** Usually a `LibraryRow`. */
  renderItem: (item: Item) => ReactNode;
  /** The tree has moved the library's navigation: open the list page. */
  onNavigate: () => void;
  /**
   * Replaces the tree by a flat list of `items` with their pager.
   */
  searchActive?: boolean;
  /**
   * Passed on to the context menu, where it decides about the copy actions.
   */
  canCopy?: boolean;
  /**
   * Turned off by a sidebar that has its own link to all templates.
   */
  showAllLink?: boolean;
}

/** The folder tree of a template library. Another account or kind starts afresh. */
export function TemplateLibrarySidebar<E extends LibraryEntity, Item extends LibraryItem>(
  props: TemplateLibrarySidebarProps<E, Item>,
) {
  const { userId, companyId } = useAuthStore();
  // The key changes with the user, the company or the kind. React then mounts a new tree, so
  // expanded folders are not carried over to another library.
  return <LibraryTree key={libraryIdentity(userId, companyId, props.kind)} {...props} />;
}

function LibraryTree<E extends LibraryEntity, Item extends LibraryItem>({
  kind,
  source,
  items,
  paging,
  renderItem,
  onNavigate,
  searchActive = false,
  canCopy = true,
  showAllLink = true,
}: TemplateLibrarySidebarProps<E, Item>) {
  const { t } = useTranslation();
  const folders = useTemplateFolders(kind, { canCopy });
  const { tree } = folders;
  const navigation = useLibraryNavigation(kind);
  const isListActive = useLibraryListActive(kind);
  // Holds only what was opened or closed by hand. A missing entry means undecided and is not the
  // same as false.
  const [expansion, setExpansion] = useState<Readonly<Record<string, boolean>>>({});
  const expand = (id: string, on: boolean) => setExpansion({ ...expansion, [id]: on });
  // The way to the list's folder is open unless the user has closed it.
  const path = tree ? folderPath(tree, navigation.folder).map(({ id }) => id) : [];
  const shown = { folders, renderItem };

  // The navigation has to be set before `onNavigate`, so that the list page opens on the new
  // folder. The chosen folder is also expanded, even if the user had closed it before.
  function go(folder: string, all = false): void {
    navigateTemplateLibrary(kind, folder, all);
    expand(folder, true);
    onNavigate();
  }

  // Calls itself for each expanded folder, subfolders first and templates after them. The content
  // of a closed folder is not rendered at all, so with a `source` it does not query its templates
  // either. While there is no tree, no folders are drawn and `items` are listed unfiltered at the
  // root.
  const entriesOf = (parent: string): ReactNode => (
    <>
      {(tree ? subfoldersOf(tree, parent) : []).map((folder) => {
        // `??` lets a stored false win over the path. With the list in 'inner' inside 'outer',
        // 'outer' starts open, but stays closed once the user has closed it.
        const isExpanded = expansion[folder.id] ?? path.includes(folder.id);
        return (
          <FolderNode
            key={folder.id}
            folders={folders}
            folder={folder}
            isCurrent={isListActive && !navigation.all && navigation.folder === folder.id}
            isExpanded={isExpanded}
            onChoose={() => go(folder.id)}
            onExpand={(on) => expand(folder.id, on)}
          >
            {isExpanded && entriesOf(folder.id)}
          </FolderNode>
        );
      })}
      {source ? (
        <FolderItems {...shown} source={source} folderId={parent} />
      ) : (
        <LibraryItems
          {...shown}
          items={items.filter(({ id }) => !tree || folderOf(tree, id) === parent)}
        />
      )}
    </>
  );

  return (
    <div className="flex flex-1 flex-col">
      {showAllLink && (
        <LibraryRow
          icon="list"
          name={t('templateFolders.all')}
          current={isListActive && navigation.all}
          onClick={() => go(ROOT, true)}
        />
      )}
      <div className="px-2 empty:hidden">{folders.feedback}</div>
      {searchActive ? (
        <ul>
          <LibraryItems {...shown} items={items} paging={paging} />
        </ul>
      ) : (
        <div
          {...folders.dropProps(ROOT)}
          className="flex-1 rounded-control data-over:bg-accent-surface"
        >
          <div className="flex h-8 items-center justify-between pr-1">
            <button
              type="button"
              onClick={() => go(ROOT)}
              className="h-6 rounded-inner px-2 text-2xs text-foreground-muted hover:text-foreground"
            >
              {t('templateFolders.root')}
            </button>
            <GlyphButton
              icon="folder-plus"
              label={t('templateFolders.actions.create_folder')}
              disabled={!folders.canChange}
              onClick={() => folders.createFolder(ROOT)}
            />
          </div>
          <ul aria-label={t('templateFolders.root')}>{entriesOf(ROOT)}</ul>
        </div>
      )}
    </div>
  );
}
