/*
 * Shows a menu at a point of the window and runs the entry chosen. An invisible fixed span at that
 * point serves as the anchor of the popover. The focused button is the only record of the current
 * entry: arrow keys and the mouse both move the focus, and the highlight follows it. Escape, a
 * press outside, Tab or a choice calls `onClose`, and the parent then unmounts the menu.
 */
import { type KeyboardEvent, useLayoutEffect, useRef } from 'react';
import { cn } from '@/lib/cn';
import { AnchoredPopover } from './anchored-popover';
import { useFocusReturn } from './use-focus-return';
import { useLayerEscape } from './use-layer-escape';
import { useOutsidePress } from './use-outside-press';

export interface MenuEntry {
  /**
   * Also the React key of the entry, and for the first entry that of its group, so labels must
   * differ within a group and first labels between groups.
   */
  label: string;
  /** Cannot be undone. */
  danger?: boolean;
  onSelect: () => void;
}

export interface ContextMenuProps {
  /** Where it was opened, in pixels of the window. */
  at: { readonly x: number; readonly y: number };
  /** Groups are separated by a line. */
  groups: readonly (readonly MenuEntry[])[];
  onClose: () => void;
  'aria-label': string;
}

/**
 * From the focused index, -1 if none, to the next one. With 3 entries, Down from 2 gives 0, Up
 * from 0 gives 2, and Up from -1 also gives 2.
 */
const STEPS: Readonly<Record<string, (index: number, count: number) => number>> = {
  ArrowDown: (index, count) => (index + 1) % count,
  ArrowUp: (index, count) => (index <= 0 ? count : index) - 1,
  Home: () => 0,
  End: (_, count) => count - 1,
};

const itemsOf = (menu: HTMLElement | null) => [
  ...(menu?.querySelectorAll<HTMLElement>('[role="menuitem"]') ?? []),
];

/** What can be done with the thing pressed. It has the focus while open. */
export function ContextMenu({ at, groups, onClose, 'aria-label': ariaLabel }: ContextMenuProps) {
  const anchorRef = useRef<HTMLSpanElement>(null);
  const menuRef = useRef<HTMLDivElement>(null);
  useLayerEscape(true, onClose);
  useOutsidePress(true, [menuRef], onClose);

  const giveFocusBack = useFocusReturn(menuRef);
  useLayoutEffect(() => itemsOf(menuRef.current)[0]?.focus(), []);

  const onKeyDown = (event: KeyboardEvent) => {
    const step = STEPS[event.key];
    // Tab has no step, so its default is not prevented.
    if (event.key === 'Tab') onClose();
    if (!step) return;
    event.preventDefault();
    const all = itemsOf(menuRef.current);
    const index = all.findIndex((item) => item.matches(':focus'));
    all[step(index, all.length)]?.focus();
  };

  return (
    <>
      <span ref={anchorRef} className="fixed" style={{ left: at.x, top: at.y }} />
      <AnchoredPopover
        anchorRef={anchorRef}
        contentRef={menuRef}
        className="z-context-menu min-w-50 rounded-control"
        role="menu"
        aria-label={ariaLabel}
      >
        <div
          role="none"
          onKeyDown={onKeyDown}
          onClick={(event) => event.stopPropagation()}
          className="divide-y divide-hairline"
        >
          {groups.map((group) => (
            <div key={group[0]?.label} className="p-1">
              {group.map(({ label, danger, onSelect }) => (
                <button
                  key={label}
                  type="button"
                  role="menuitem"
                  onMouseMove={(event) => event.currentTarget.focus()}
                  onClick={() => {
                    // The focus goes back while the menu is still there, so a dialog opened by the
                    // entry can later return it to the same place. `onSelect` comes last, so that
                    // state it sets is not reset by `onClose`.
                    giveFocusBack();
                    onClose();
                    onSelect();
                  }}
                  className={cn(
                    'flex h-7 w-full items-center rounded-inner px-2 text-left outline-none',
                    danger
                      ? 'text-danger-ink focus:bg-danger focus:text-on-danger'
                      : 'focus:bg-highlight',
                  )}
                >
                  {label}
                </button>
              ))}
            </div>
          ))}
        </div>
      </AnchoredPopover>
    </>
  );
}
