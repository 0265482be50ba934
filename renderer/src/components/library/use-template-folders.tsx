import type { FolderOp, LibraryFolders, LibraryKind } from '@shared/library/template-folders';
import { type MouseEvent, useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useLibraryTree } from '@/hooks/use-library-tree';
import { canMoveTo, type LibrarySubject, parentOf } from '@/lib/library/folder-actions';
import { GlyphButton } from '../ui/glyph-button';
import { FolderActionDialog } from './folder-action-dialog';
import { LibraryContextMenu } from './library-context-menu';
import { LibraryNotice } from './library-notice';
import { useFolderChange } from './use-folder-change';
import { useLibraryDrag } from './use-library-drag';

const MENUS = {
  folder: ['create_folder', 'rename_folder', 'move_folder', 'copy_folder', 'delete_folder'],
  template: ['move_template', 'copy_template'],
} as const satisfies Record<LibrarySubject['type'], readonly FolderOp[]>;

const isCopy = (action: FolderOp) => action === 'copy_folder' || action === 'copy_template';

interface OpenMenu {
  readonly subject: LibrarySubject;
  readonly anchor: Element;
  readonly x: number;
  readonly y: number;
}

/**
 * The folders of one library, for its sidebar and its list page. A list page renders
 * `<LibraryFolderBar folders={folders} />` once, and for each template spreads `itemDragProps` on a
 * wrapper and places `templateActions` inside.
 */
export function useTemplateFolders(kind: LibraryKind, { canCopy = true } = {}) {
  const { t } = useTranslation();
  const { tree, isUnavailable, refetch } = useLibraryTree(kind);
  const change = useFolderChange(kind);
  const [menu, setMenu] = useState<OpenMenu | null>(null);
  const closeMenu = useCallback(() => setMenu(null), []);
  /** No change may begin without a current tree. */
  const changeable = isUnavailable || change.isSaving ? undefined : tree;

  function createFolder(parentId: string): void {
    if (!changeable) return;
    const { revision } = changeable;
    change.open({ action: 'create_folder', id: crypto.randomUUID(), name: '', parentId, revision });
  }

  function begin(from: LibraryFolders, action: FolderOp, subject: LibrarySubject): void {
    const { id } = subject;
    const suffix = isCopy(action) ? ` (${t('templateFolders.copySuffix')})` : '';
    const name = subject.name + suffix;
    if (action === 'create_folder') createFolder(id);
    else
      change.open({ action, id, name, parentId: parentOf(from, subject), revision: from.revision });
  }

  const { dragProps, dropProps } = useLibraryDrag(kind, {
    enabled: changeable !== undefined,
    accepts: (subject, folder) => !!changeable && canMoveTo(changeable, subject, folder),
    onDrop({ type, id, name }, parentId) {
      if (!changeable) return;
      const { revision } = changeable;
      void change.submit({ action: `move_${type}`, id, name, parentId, revision });
    },
  });

  const openMenu = (subject: LibrarySubject) => (event: MouseEvent) => {
    if (!changeable) return;
    event.preventDefault();
    event.stopPropagation();
    const anchor = event.currentTarget;
    const { left, bottom } = anchor.getBoundingClientRect();
    const isAtPointer = event.type === 'contextmenu';
    const [x, y] = isAtPointer ? [event.clientX, event.clientY] : [left, bottom];
    setMenu({ subject, anchor, x, y });
  };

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

  const actionsOf = (from: LibraryFolders, subject: LibrarySubject) =>
    [...MENUS[subject.type]]
      .filter((action) => canCopy || !isCopy(action))
      .map((action) => ({
        label: t(`templateFolders.actions.${action}`),
        destructive: action === 'delete_folder',
        run: () => begin(from, action, subject),
      }));

  /** The library's notices, its menu and its forms. Render it once. */
  const feedback = (
    <>
      {isUnavailable && (
        <LibraryNotice
          role="status"
          action={
            <GlyphButton icon="refresh" label={t('common.retry')} onClick={() => refetch()} />
          }
        >
          {t('templateFolders.unavailable')}
        </LibraryNotice>
      )}
      {change.alert && !change.draft && (
        <LibraryNotice
          role="alert"
          action={
            <GlyphButton icon="close" label={t('common.close')} onClick={() => change.open(null)} />
          }
        >
          {change.alert}
        </LibraryNotice>
      )}
      {menu && changeable && (
        <LibraryContextMenu
          x={menu.x}
          y={menu.y}
          anchor={menu.anchor}
          label={menu.subject.name}
          actions={actionsOf(changeable, menu.subject)}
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
    feedback,
    createFolder,
    dropProps,
    /** Makes a template's row draggable onto a folder, and gives it the context menu. */
    itemDragProps: (id: string, name: string) => rowProps({ type: 'template', id, name }),
    templateActions: (id: string, name: string) => actionsButton({ type: 'template', id, name }),
    folderDragProps: (id: string, name: string) => rowProps({ type: 'folder', id, name }),
    folderActions: (id: string, name: string) => actionsButton({ type: 'folder', id, name }),
  };
}

export type TemplateFolders = ReturnType<typeof useTemplateFolders>;
