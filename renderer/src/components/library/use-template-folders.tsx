import type { LibraryKind } from '@shared/library/template-folders';
import { useTranslation } from 'react-i18next';
import { useLibraryTree } from '@/hooks/use-library-tree';
import {
  actionsOn,
  beginAction,
  canMoveTo,
  type LibrarySubject,
  newFolder,
} from '@/lib/library/folder-actions';
import { existingFolder, ROOT } from '@/lib/library/folder-tree';
import { useLibraryNavigation } from '@/stores/library-store';
import { GlyphButton } from '../ui/glyph-button';
import { FolderActionDialog } from './folder-action-dialog';
import { LibraryContextMenu } from './library-context-menu';
import { LibraryNotices } from './library-notices';
import { useFolderChange } from './use-folder-change';
import { useLibraryDrag } from './use-library-drag';
import { useLibraryMenu } from './use-library-menu';

/**
 * The folders of one library, for its sidebar and its list page. A list page renders
 * `<LibraryFolderBar folders={folders} />` once, and for each template spreads `itemDragProps` on a
 * wrapper and places `templateActions` inside.
 */
export function useTemplateFolders(kind: LibraryKind, { canCopy = true } = {}) {
  const { t } = useTranslation();
  const { tree, isUnavailable, refetch } = useLibraryTree(kind);
  const { all, folder } = useLibraryNavigation(kind);
  const change = useFolderChange(kind);
  /** No change may begin without a current tree. */
  const changeable = isUnavailable || change.isSaving ? undefined : tree;
  const { menu, openMenu, closeMenu } = useLibraryMenu(changeable !== undefined);

  const { dragProps, dropProps } = useLibraryDrag(kind, {
    enabled: changeable !== undefined,
    accepts: (subject, folder) => !!changeable && canMoveTo(changeable, subject, folder),
    onDrop({ type, id, name }, parentId) {
      if (!changeable) return;
      const { revision } = changeable;
      void change.submit({ action: `move_${type}`, id, name, parentId, revision });
    },
  });

  const rowProps = (subject: LibrarySubject) => ({
    ...dragProps(subject),
    onContextMenu: openMenu(subject),
  });

  const actionsButton = (subject: LibrarySubject) => (
    <GlyphButton
      icon="more"
      label={t(`templateFolders.${subject.type}Actions`)}
      aria-haspopup="menu"
      data-library-no-drag=""
      disabled={!tree || isUnavailable}
      onClick={openMenu(subject)}
    />
  );

  /** The library's notices, its menu and its forms. Render it once. */
  const feedback = (
    <>
      <LibraryNotices change={change} isUnavailable={isUnavailable} onRetry={() => refetch()} />
      {menu && changeable && (
        <LibraryContextMenu
          x={menu.x}
          y={menu.y}
          anchor={menu.anchor}
          label={menu.subject.name}
          actions={actionsOn(menu.subject, canCopy).map((action) => ({
            label: t(`templateFolders.actions.${action}`),
            destructive: action === 'delete_folder',
            run() {
              const suffix = t('templateFolders.copySuffix');
              change.open(beginAction(changeable, action, menu.subject, suffix));
            },
          }))}
          close={closeMenu}
        />
      )}
      {tree && <FolderActionDialog tree={tree} change={change} />}
    </>
  );

  return {
    kind,
    tree,
    canChange: tree !== undefined && !isUnavailable,
    /** The list shows one folder while others may hold templates, too. */
    showsPart:
      tree !== undefined &&
      !all &&
      (existingFolder(tree, folder) !== ROOT || Object.keys(tree.placements).length > 0),
    feedback,
    createFolder(parentId: string) {
      if (changeable) change.open(newFolder(changeable, parentId));
    },
    dropProps,
    /** Makes a template's row draggable onto a folder, and gives it the context menu. */
    itemDragProps: (id: string, name: string) => rowProps({ type: 'template', id, name }),
    templateActions: (id: string, name: string) => actionsButton({ type: 'template', id, name }),
    folderDragProps: (id: string, name: string) => rowProps({ type: 'folder', id, name }),
    folderActions: (id: string, name: string) => actionsButton({ type: 'folder', id, name }),
  };
}

export type TemplateFolders = ReturnType<typeof useTemplateFolders>;
