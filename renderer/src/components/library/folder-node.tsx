import type { LibraryFolder } from '@shared/library/template-folders';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { GlyphButton } from '../ui/glyph-button';
import { LibraryRow } from './library-row';
import type { TemplateFolders } from './use-template-folders';

interface FolderNodeProps {
  folders: TemplateFolders;
  folder: LibraryFolder;
  isCurrent: boolean;
  isExpanded: boolean;
  onChoose: () => void;
  onExpand: (expanded: boolean) => void;
  /** The entries of its list. */
  children: ReactNode;
}

/** A folder in the sidebar's tree. Its open list counts as part of the drop target. */
export function FolderNode({
  folders,
  folder: { id, name },
  isCurrent,
  isExpanded,
  onChoose,
  onExpand,
  children,
}: FolderNodeProps) {
  const { t } = useTranslation();
  return (
    <li {...folders.dropProps(id)} className="rounded-control data-over:bg-accent-surface">
      <div {...folders.folderDragProps(id, name)} className="group relative">
        <LibraryRow
          icon={isExpanded ? 'folder-open' : 'folder'}
          name={name}
          current={isCurrent}
          className="pr-14"
          onClick={onChoose}
          onKeyDown={({ key }) => {
            if (key === 'ArrowRight' || key === 'ArrowLeft') onExpand(key === 'ArrowRight');
          }}
        />
        <div className="absolute top-1 right-1 flex">
          <span className="flex opacity-0 group-focus-within:opacity-100 group-hover:opacity-100">
            {folders.folderActions(id, name)}
          </span>
          <GlyphButton
            icon={isExpanded ? 'chevron-down' : 'chevron-right'}
            label={t(isExpanded ? 'templateFolders.collapse' : 'templateFolders.expand', { name })}
            aria-expanded={isExpanded}
            onClick={() => onExpand(!isExpanded)}
          />
        </div>
      </div>
      {isExpanded && (
        <ul aria-label={name} className="pl-5.5">
          {children}
          <li className="hidden px-2 text-2xs text-foreground-subtle leading-8 [:empty:first-child+&]:block">
            {t('templateFolders.empty')}
          </li>
        </ul>
      )}
    </li>
  );
}
