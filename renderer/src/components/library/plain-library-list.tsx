import type { PageFilter } from '@shared/mirror/page-query';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { PageFrame } from '@/components/layout/page-frame';
import { useLibraryTemplates } from '@/hooks/use-library-templates';
import { formatDate, NO_VALUE } from '@/lib/format';
import type { LibraryEntity } from '@/lib/library/library-kinds';
import { Button, ErrorState, SearchInput, UIcon } from '../ui';
import { LoadingState } from '../ui/loading-state';
import { PageNavigation } from '../ui/page-navigation';
import { EmptyLibrary } from './empty-library';
import { LibraryCards } from './library-cards';
import { LibraryFolderBar } from './library-folder-bar';
import { openTemplateEditor, type PlainLibrary, type PlainTemplate } from './plain-library';
import { useTemplateFolders } from './use-template-folders';

interface PlainLibraryListProps<E extends LibraryEntity, Item extends PlainTemplate> {
  library: PlainLibrary<E, Item>;
  badges: (item: Item) => ReactNode;
  /** Undefined while a template is being created. */
  onCreate: (() => void) | undefined;
  onDelete: (id: string) => Promise<unknown>;
  /** The date on a card; the last change unless given. */
  dateOf?: (item: Item) => string | null;
  /** Set by the `filterControls`, which are beside the search. */
  filters?: readonly PageFilter[];
  filterControls?: ReactNode;
  /** Above the cards. */
  children?: ReactNode;
}

export function PlainLibraryList<E extends LibraryEntity, Item extends PlainTemplate>({
  library,
  badges,
  onCreate,
  onDelete,
  dateOf = (item) => item.updatedAt,
  filters = [],
  filterControls,
  children,
}: PlainLibraryListProps<E, Item>) {
  const { t } = useTranslation();
  const { kind, words, icon } = library;
  const [typed, setTyped] = useState('');
  const search = typed.trim();
  const folders = useTemplateFolders(kind);
  const { templates, paging, isLoading, error, refetch } = useLibraryTemplates(
    library,
    search,
    {},
    filters,
  );
  const isNarrowed = search !== '' || filters.length > 0;

  return (
    <PageFrame
      title={t(`${words}.list.title`)}
      actions={
        onCreate && (
          <Button onClick={onCreate}>
            <UIcon name="plus" size={14} />
            {t(`${words}.list.new`)}
          </Button>
        )
      }
    >
      <div className="flex gap-2">
        <SearchInput
          value={typed}
          onChange={setTyped}
          placeholder={t(`${words}.searchTemplates`)}
          className="max-w-80 flex-1"
        />
        {filterControls}
      </div>
      <LibraryFolderBar folders={folders} searchActive={isNarrowed} />
      {children}
      {isLoading && <LoadingState />}
      {error && <ErrorState error={error} onRetry={refetch} />}
      {!isLoading && !error && templates.length === 0 && (
        <EmptyLibrary
          folders={folders}
          isNarrowed={isNarrowed}
          icon={icon}
          title={t(isNarrowed ? `${words}.noMatchTitle` : `${words}.list.emptyTitle`)}
          description={t(isNarrowed ? `${words}.noMatchDesc` : `${words}.list.emptyDesc`)}
        />
      )}
      <LibraryCards
        folders={folders}
        items={templates}
        deleteLabel={t(`${words}.list.deleteTooltip`)}
        deleteMessage={(name) => t(`${words}.list.deleteMessage`, { name })}
        facts={(item) => (
          <div className="flex flex-wrap items-center gap-x-2 gap-y-1">
            {badges(item)}
            <span className="figures text-foreground-subtle">
              {formatDate(dateOf(item)) || NO_VALUE}
            </span>
          </div>
        )}
        onOpen={(item) => openTemplateEditor(library, item)}
        onDelete={onDelete}
      />
      <PageNavigation paging={paging} />
    </PageFrame>
  );
}
