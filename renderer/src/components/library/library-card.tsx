import type { ReactNode } from 'react';
import { cn } from '@/lib/cn';
import { Button } from '../ui/button';
import { type IconName, UIcon } from '../ui/uicon';
import { LibraryDescription } from './library-description';

export interface LibraryCardProps {
  title: string;
  description?: string | null | undefined;
  onOpen: () => void;
  onDelete: () => void;
  deleteLabel: string;
  /** With it, an edit button is shown. */
  editLabel?: string;
  /** Badges, counts and dates. */
  children?: ReactNode;
  /** `templateActions` of `useTemplateFolders`. */
  libraryActions?: ReactNode;
}

/** One template on a library's list page. Opening and deleting are separate targets. */
export function LibraryCard({
  title,
  description,
  onOpen,
  onDelete,
  deleteLabel,
  editLabel,
  children,
  libraryActions,
}: LibraryCardProps) {
  const action = (icon: IconName, label: string, onClick: () => void, className?: string) => (
    <Button
      type="button"
      variant="ghost"
      size="icon"
      data-library-no-drag=""
      aria-label={`${label}: ${title}`}
      title={label}
      onClick={onClick}
      className={cn('size-6', className)}
    >
      <UIcon name={icon} size={14} />
    </Button>
  );
  return (
    <LibraryDescription description={description} className="h-full">
      <article className="relative flex h-full items-start gap-2 rounded-card border border-hairline p-3 hover:border-edge">
        <button
          type="button"
          data-template-drag-handle=""
          aria-label={title}
          title={title}
          onClick={onOpen}
          className="absolute inset-0 rounded-card"
        />
        <div className="pointer-events-none relative min-w-0 flex-1">
          <h3 title={title} className="truncate font-medium leading-6">
            {title}
          </h3>
          {children && <div className="mt-1 text-2xs text-foreground-muted">{children}</div>}
        </div>
        <div className="relative flex gap-1">
          {libraryActions}
          {editLabel && action('edit', editLabel, onOpen)}
          {action('trash', deleteLabel, onDelete, 'hover:text-danger-ink focus:text-danger-ink')}
        </div>
      </article>
    </LibraryDescription>
  );
}
