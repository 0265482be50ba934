import { Fragment, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { existingFolder, folderPath, ROOT, subfoldersOf } from '@/lib/library/folder-tree';
import { navigateTemplateLibrary, useLibraryNavigation } from '@/stores/library-store';
import { Button } from '../ui/button';
import { UIcon } from '../ui/uicon';
import type { TemplateFolders } from './use-template-folders';

interface LibraryFolderBarProps {
  folders: TemplateFolders;
  /** The list shows results from the whole library. */
  searchActive?: boolean;
}

/**
 * Above a library's list: the current folder, the folders below that, and the library's feedback.
 */
export function LibraryFolderBar({ folders, searchActive }: LibraryFolderBarProps) {
  const { t } = useTranslation();
  const { kind, tree } = folders;
  const navigation = useLibraryNavigation(kind);
  const pathRef = useRef<HTMLElement>(null);
  const isWhole = searchActive || navigation.all;
  const current = tree && !isWhole ? existingFolder(tree, navigation.folder) : ROOT;
  const path = [
    { id: ROOT, name: t('templateFolders.root') },
    ...(tree ? folderPath(tree, current) : []),
  ];
  const subfolders = tree && !isWhole ? subfoldersOf(tree, current) : [];
  const separator = <UIcon name="chevron-right" size={14} className="text-foreground-subtle" />;

  function enter(folder: string): void {
    navigateTemplateLibrary(kind, folder);
    // The pressed button is gone then, and the focus with it.
    queueMicrotask(() => pathRef.current?.querySelector<HTMLElement>('[aria-current]')?.focus());
  }

  return (
    <div className="flex flex-col gap-2">
      <div className="-mx-2 flex items-center gap-2">
        <nav
          ref={pathRef}
          aria-label={t('templateFolders.path')}
          className="flex min-w-0 flex-1 items-center"
        >
          {path.map(({ id, name }) => (
            <Fragment key={id}>
              {id !== ROOT && separator}
              <button
                {...folders.dropProps(id)}
                type="button"
                title={name}
                aria-current={!isWhole && id === current ? 'location' : undefined}
                onClick={() => navigateTemplateLibrary(kind, id)}
                className="h-7 truncate rounded-control px-2 text-foreground-muted hover:bg-surface-2 aria-[current]:font-medium aria-[current]:text-foreground data-over:bg-accent-surface"
              >
                {name}
              </button>
            </Fragment>
          ))}
          {isWhole && separator}
          {isWhole && <span className="px-2 font-medium">{t('templateFolders.all')}</span>}
        </nav>
        <Button
          type="button"
          variant="ghost"
          size="sm"
          disabled={!folders.canChange}
          onClick={() => folders.createFolder(current)}
        >
          <UIcon name="folder-plus" size={14} />
          {t('templateFolders.actions.create_folder')}
        </Button>
      </div>
      {folders.feedback}
      {subfolders.length > 0 && (
        <ul aria-label={t('templateFolders.folders')} className="flex flex-wrap gap-2">
          {subfolders.map(({ id, name }) => (
            <li
              key={id}
              {...folders.folderDragProps(id, name)}
              {...folders.dropProps(id)}
              className="flex h-8 max-w-72 items-center rounded-control border border-hairline pr-1 hover:border-edge data-over:border-accent data-over:bg-accent-surface"
            >
              <button
                type="button"
                title={name}
                onClick={() => enter(id)}
                className="flex h-full min-w-0 items-center gap-2 rounded-control px-2"
              >
                <UIcon name="folder" size={14} className="shrink-0 text-foreground-muted" />
                <span className="truncate">{name}</span>
              </button>
              {folders.folderActions(id, name)}
            </li>
          ))}
        </ul>
      )}
    </div>
  );
}
