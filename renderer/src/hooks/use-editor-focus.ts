import { type RefObject, useLayoutEffect, useState } from 'react';
import { ignoreRestOfDoubleClick } from '@/lib/input/double-click';
import { followPlace, placeOfFocus, returnFocusAfterCommit } from '@/lib/input/focus-place';

/**
 * For an editor that opens within its page: when it closes, what opened it has the focus again, and
 * with it the place in the page.
 */
export function useOpenerFocus(): void {
  const [opener] = useState(placeOfFocus);
  useLayoutEffect(() => {
    ignoreRestOfDoubleClick();
    const placeNow = followPlace(opener);
    return () => {
      ignoreRestOfDoubleClick();
      returnFocusAfterCommit(placeNow());
    };
  }, [opener]);
}

/** Of several choices, the one that is made. */
const FIRST_FIELD = 'input:enabled:not([type="radio"]:not(:checked)), button:enabled';

/** The same, and its first field takes the focus when it opens, unless another one has it. */
export function useEditorFocus(editor: RefObject<HTMLElement | null>): void {
  useOpenerFocus();
  useLayoutEffect(() => {
    if (!editor.current?.contains(document.activeElement))
      editor.current?.querySelector<HTMLElement>(FIRST_FIELD)?.focus();
  }, [editor]);
}

/**
 * The `ref` of a form that opens complete. It takes the focus itself, and so comes into view: in its
 * first field, one more Enter would save it. Whoever types the day that it is for keeps the focus.
 */
export function focusForm(form: HTMLFormElement | null): void {
  if (!form || document.activeElement?.matches(':read-write')) return;
  form.tabIndex = -1;
  form.focus();
}
