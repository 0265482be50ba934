import type { ReactNode } from 'react';
import { LibraryDescription } from '@/components/library/library-description';
import { type IconName, UIcon } from '@/components/ui/uicon';
import { cn } from '@/lib/cn';

interface SelectableRowProps {
  icon: IconName;
  title: string;
  description?: string;
  isSelected: boolean;
  onSelect: () => void;
  /** The line below the title. Its controls need `relative` to sit above the row's own button. */
  children?: ReactNode;
}

/** A category or a course: all of it selects, except for its controls. */
export function SelectableRow({
  icon,
  title,
  description,
  isSelected,
  onSelect,
  children,
}: SelectableRowProps) {
  return (
    <LibraryDescription
      description={description}
      className={cn(
        'relative -mx-2 rounded-control px-2 py-1.5',
        isSelected ? 'bg-surface-2' : 'hover:bg-surface-3',
      )}
    >
      <button
        type="button"
        title={title}
        aria-pressed={isSelected}
        onClick={onSelect}
        className="flex gap-2 text-left font-medium after:absolute after:inset-0"
      >
        <UIcon
          name={icon}
          className={cn(
            'mt-0.5 shrink-0',
            isSelected ? 'text-accent-ink' : 'text-foreground-muted',
          )}
        />
        <span className="wrap-anywhere line-clamp-2">{title}</span>
      </button>
      {children && <div className="flex items-center pt-1 pl-6">{children}</div>}
    </LibraryDescription>
  );
}
