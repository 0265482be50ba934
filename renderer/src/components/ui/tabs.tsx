/*
 * Draws a row of tabs of which the caller holds the selected one in `value`. A click or a key
 * reports the new id through `onChange`, and the keys move the focus along as well. Only the
 * selected tab is in the page's Tab order, so the strip is one stop and the arrow keys do the
 * rest.
 */
import { type KeyboardEvent, useRef } from 'react';
import { cn } from '@/lib/cn';
import { type IconName, UIcon } from './uicon';

export interface TabStripEntry<Id extends string> {
  id: Id;
  label: string;
  icon?: IconName;
  /** Sets it apart from the tabs before it. */
  startsGroup?: boolean;
}

export interface TabStripProps<Id extends string> {
  tabs: readonly TabStripEntry<Id>[];
  /**
   * Its position is looked up at each key press, so the keys start from the selected tab, not from
   * the focused one.
   */
  value: Id;
  onChange: (id: Id) => void;
  /** Id of the one panel whose content the tabs change. */
  panelId?: string;
  disabled?: boolean;
  className?: string;
  'aria-label'?: string;
}

/** The sections of a page or dialog; the arrow keys go from one to the next. */
export function TabStrip<Id extends string>({
  tabs,
  value,
  onChange,
  panelId,
  disabled,
  className,
  'aria-label': ariaLabel,
}: TabStripProps<Id>) {
  const stripRef = useRef<HTMLDivElement>(null);

  const onKeyDown = (event: KeyboardEvent) => {
    const index = tabs.findIndex(({ id }) => id === value);
    const last = tabs.length - 1;
    // Both ends wrap round: of three tabs, ArrowRight goes from 2 to 0 and ArrowLeft from 0 to 2.
    // If `value` matches no tab, the index is -1, so ArrowRight picks the first and ArrowLeft the
    // last. Other keys give undefined.
    const next = {
      ArrowRight: index === last ? 0 : index + 1,
      ArrowLeft: index <= 0 ? last : index - 1,
      Home: 0,
      End: last,
    }[event.key];
    const tab = next === undefined ? undefined : tabs[next];
    // Leaves before `preventDefault`, so that Tab, Enter and Space keep their usual effect. An
    // empty strip ends here too.
    if (next === undefined || !tab) return;
    event.preventDefault();
    onChange(tab.id);
    // The buttons are in the order of `tabs`, so the same index finds the right one. It can take
    // the focus even while its `tabIndex` is still -1.
    stripRef.current?.querySelectorAll<HTMLElement>('[role="tab"]')[next]?.focus();
  };

  return (
    <div
      ref={stripRef}
      role="tablist"
      aria-label={ariaLabel}
      onKeyDown={onKeyDown}
      className={cn('flex gap-6 border-hairline border-b', className)}
    >
      {tabs.map(({ id, label, icon, startsGroup }) => (
        <button
          key={id}
          type="button"
          role="tab"
          aria-selected={id === value}
          aria-controls={panelId}
          tabIndex={id === value ? 0 : -1}
          disabled={disabled}
          onClick={() => onChange(id)}
          className={cn(
            '-mb-px flex items-center gap-2 whitespace-nowrap border-transparent border-b-2 pb-2 text-foreground-muted hover:text-foreground disabled:opacity-50 aria-selected:border-accent aria-selected:font-medium aria-selected:text-foreground',
            startsGroup &&
              'relative ml-5 before:absolute before:top-0.5 before:-left-5 before:h-4 before:w-px before:bg-hairline',
          )}
        >
          {icon && <UIcon name={icon} />}
          {label}
        </button>
      ))}
    </div>
  );
}
