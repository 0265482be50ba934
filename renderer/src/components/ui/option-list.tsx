// biome-ignore-all lint/a11y/useKeyWithClickEvents lint/a11y/useFocusableInteractive: the focus and the keys stay with the element that opened the list
import { type ReactNode, useEffect, useRef } from 'react';
import { cn } from '@/lib/cn';
import { ignoreRestOfDoubleClick } from '@/lib/input/double-click';
import { AnchoredPopover } from './anchored-popover';
import { UIcon } from './uicon';
import type { Listbox } from './use-listbox';

interface OptionListProps {
  list: Listbox;
  'aria-label'?: string | undefined;
  'aria-labelledby'?: string | undefined;
  maxHeight?: number;
  /** Stays in place above the entries while they scroll. */
  head?: ReactNode;
  children: ReactNode;
}

/** The floating list of every select, as wide as its trigger; wider where that cuts its entries. */
export function OptionList({ list, maxHeight = 200, head, children, ...name }: OptionListProps) {
  if (!list.open) return null;
  const searched = head !== undefined;
  return (
    <AnchoredPopover
      anchorRef={list.anchorRef}
      contentRef={list.listRef}
      // What is found while the user types changes neither the width nor where the field is.
      matchAnchorWidth="at-least"
      keepHeight={searched}
      maxHeight={maxHeight}
      className={cn('rounded-control', searched ? 'w-60 scroll-pt-9' : 'max-w-80')}
      // The list is not part of what surrounds its trigger, such as a row that opens on a press.
      onClick={(event) => event.stopPropagation()}
      onMouseDown={(event) => {
        event.stopPropagation();
        // Also on the scroll bar the focus stays on the element that handles the keys.
        if (!(event.target instanceof HTMLInputElement)) event.preventDefault();
      }}
    >
      {head}
      <div {...name} id={list.listId} role="listbox" className="p-1">
        {children}
      </div>
    </AnchoredPopover>
  );
}

interface ListOptionProps {
  list: Listbox;
  /** Among all entries of the list. */
  index: number;
  title?: string;
  disabled?: boolean | undefined;
  children: ReactNode;
  className?: string;
}

export function ListOption({ list, index, title, disabled, children, className }: ListOptionProps) {
  const ref = useRef<HTMLDivElement>(null);
  const active = list.active === index;
  const chosen = list.isChosen(index);
  const follow = active && !list.pointed;

  useEffect(() => {
    if (follow) ref.current?.scrollIntoView({ block: 'nearest' });
  }, [follow]);

  return (
    <div
      ref={ref}
      id={list.optionId(index)}
      role="option"
      aria-selected={chosen}
      aria-disabled={disabled || undefined}
      title={title}
      onMouseMove={() => list.point(index)}
      onClick={() => {
        ignoreRestOfDoubleClick();
        list.pick(index);
      }}
      className={cn(
        'flex min-h-7 scroll-my-1 items-center gap-2 rounded-inner px-2',
        active && 'bg-highlight',
        disabled && 'opacity-50',
        className,
      )}
    >
      <span className="min-w-0 flex-1 truncate">{children}</span>
      {chosen && <UIcon name="checkmark" size={14} className="shrink-0" />}
    </div>
  );
}
