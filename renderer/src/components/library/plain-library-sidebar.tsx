/*
 * Renders the sidebar of a library whose templates are single rows: a search field, a link to the
 * complete list, the caller's own links, and below them the folder tree or the state of a search.
 * The typed text lives here as local state and drives one query, which is enabled only while there
 * is something to search for. Without a search, the tree receives the library as its source and
 * loads templates by folder. Clicking a template opens its editor tab, while moving through the
 * tree opens the list tab.
 */
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useLibraryTemplates } from '@/hooks/use-library-templates';
import { ROOT } from '@/lib/library/folder-tree';
import type { LibraryEntity } from '@/lib/library/library-kinds';
import { useActiveTab } from '@/stores/layout-store';
import { navigateTemplateLibrary, useLibraryListActive } from '@/stores/library-store';
import { SidebarNavItem } from '../layout/sidebar-nav';
import { EmptyState, ErrorState, SearchInput, Spinner, UIcon } from '../ui';
import {
  openLibraryList,
  openTemplateEditor,
  type PlainLibrary,
  type PlainTemplate,
} from './plain-library';
import { TemplateLibrarySidebar } from './template-library-sidebar';

interface PlainLibrarySidebarProps<E extends LibraryEntity, Item extends PlainTemplate> {
  library: PlainLibrary<E, Item>;
  /** A row's second line. */
  describe: (item: Item) => string;
  /** Further quick links. */
  children?: ReactNode;
}

export function PlainLibrarySidebar<E extends LibraryEntity, Item extends PlainTemplate>({
  library,
  describe,
  children,
}: PlainLibrarySidebarProps<E, Item>) {
  const { t } = useTranslation();
  const { kind, words, icon } = library;
  const [typed, setTyped] = useState('');
  const isListActive = useLibraryListActive(kind);
  // The text stays in `typed` while the list page is active, but it is ignored there, since the
  // field is hidden too. Leaving the list page brings the search back. Blanks alone trim to '' and
  // count as no search.
  const search = isListActive ? '' : typed.trim();
  const isSearching = search !== '';
  const found = useLibraryTemplates(library, search, {
    followNavigation: false,
    enabled: isSearching,
  });
  // With no active tab, or one without a `templateId`, this is undefined and no row is marked as
  // current.
  const openId = useActiveTab()?.params.templateId;

  const row = (item: Item) => (
    <button
      type="button"
      data-template-drag-handle=""
      aria-current={item.id === openId || undefined}
      title={item.name}
      onClick={() => openTemplateEditor(library, item)}
      className="flex h-11 w-full items-center gap-2 rounded-control px-2 text-left -outline-offset-2 hover:bg-surface-2 aria-[current]:bg-surface-2"
    >
      <UIcon name={icon} size={14} className="shrink-0 text-foreground-muted" />
      <span className="min-w-0">
        <span className="block truncate">{item.name}</span>
        <span className="block truncate text-2xs text-foreground-muted">{describe(item)}</span>
      </span>
    </button>
  );

  function body() {
    if (isSearching && found.isLoading) return <Spinner size="sm" className="m-4 self-center" />;
    // Loading is ruled out first, then an error, so that an empty page is called "no match" only
    // after a search has really finished. Each check also needs `isSearching`, as the idle query
    // must not hide the tree.
    if (isSearching && found.error)
      return <ErrorState error={found.error} onRetry={found.refetch} />;
    if (isSearching && found.templates.length === 0) {
      return (
        <EmptyState
          icon={icon}
          title={t(`${words}.noMatchTitle`)}
          description={t(`${words}.noMatchDesc`)}
        />
      );
    }
    return (
      <TemplateLibrarySidebar
        kind={kind}
        source={library}
        items={found.templates}
        paging={found.paging}
        searchActive={isSearching}
        showAllLink={false}
        renderItem={row}
        onNavigate={() => openLibraryList(library)}
      />
    );
  }

  return (
    <div className="flex flex-1 flex-col p-2">
      {!isListActive && (
        <SearchInput
          value={typed}
          onChange={setTyped}
          placeholder={t(`${words}.searchTemplates`)}
          className="mx-2 mb-2"
        />
      )}
      <SidebarNavItem
        icon="list"
        onClick={() => {
          // The navigation is set to all templates, so the list tab opened next does not stay in
          // the folder visited last.
          navigateTemplateLibrary(kind, ROOT, true);
          openLibraryList(library);
        }}
      >
        {t(`${words}.sidebar.allTemplates`)}
      </SidebarNavItem>
      {children}
      {body()}
    </div>
  );
}
