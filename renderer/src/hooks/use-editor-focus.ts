import { type RefObject, useLayoutEffect, useState } from 'react';

/**
 * For an editor that opens within its page: its first field takes the focus, unless another one has
 * it. When it closes, what opened it has the focus again, and with it the place in the page.
 */
export function useEditorFocus(editor: RefObject<HTMLElement | null>): void {
  const [opener] = useState(() => document.activeElement);
  useLayoutEffect(() => {
    if (!editor.current?.contains(document.activeElement))
      editor.current?.querySelector<HTMLElement>('input:enabled, button:enabled')?.focus();
    return () =>
      // The opener is disabled until this commit is complete.
      queueMicrotask(() => {
        if (document.activeElement === document.body && opener instanceof HTMLElement)
          opener.focus();
      });
  }, [editor, opener]);
}
