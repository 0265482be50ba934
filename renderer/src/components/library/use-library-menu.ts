import { type MouseEvent, useCallback, useState } from 'react';
import type { LibrarySubject } from '@/lib/library/folder-actions';

interface OpenMenu {
  readonly subject: LibrarySubject;
  readonly anchor: Element;
  readonly x: number;
  readonly y: number;
}

/** The context menu of a library's folders and templates: what it is about, and where it opened. */
export function useLibraryMenu(enabled: boolean) {
  const [menu, setMenu] = useState<OpenMenu | null>(null);
  const closeMenu = useCallback(() => setMenu(null), []);

  /** For a right click, which opens it at the pointer, and for a button, which opens it below. */
  const openMenu = (subject: LibrarySubject) => (event: MouseEvent) => {
    if (!enabled) return;
    event.preventDefault();
    event.stopPropagation();
    const anchor = event.currentTarget;
    const { left, bottom } = anchor.getBoundingClientRect();
    const isAtPointer = event.type === 'contextmenu';
    const [x, y] = isAtPointer ? [event.clientX, event.clientY] : [left, bottom];
    setMenu({ subject, anchor, x, y });
  };
  return { menu: enabled ? menu : null, openMenu, closeMenu };
}
