import type { ComponentProps } from 'react';
import { cn } from '@/lib/cn';
import { FIELD_BOX } from './field';
import { UIcon } from './uicon';
import { comboboxAttributes, type Listbox } from './use-listbox';

interface SelectTriggerProps extends ComponentProps<'button'> {
  list: Listbox;
  /** The label of what is chosen. */
  chosen: string | undefined;
  placeholder: string | undefined;
}

/** A select while it is closed; the keys that operate its list are handled here. */
export function SelectTrigger({
  list,
  chosen,
  placeholder,
  className,
  ...attributes
}: SelectTriggerProps) {
  return (
    <button
      {...attributes}
      {...comboboxAttributes(list)}
      type="button"
      onClick={list.toggle}
      onKeyDown={list.onKeyDown}
      className={cn(FIELD_BOX, 'flex items-center gap-2 text-left', className)}
    >
      <span
        title={chosen}
        className={cn('min-w-0 flex-1 truncate', chosen === undefined && 'text-foreground-subtle')}
      >
        {chosen ?? placeholder}
      </span>
      <UIcon name="chevron-down" size={14} className="shrink-0 text-foreground-muted" />
    </button>
  );
}
