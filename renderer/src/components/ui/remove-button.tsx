import { ignoreRestOfDoubleClick } from '@/lib/double-click';
import { placeOfFocus, returnFocusAfterCommit } from '@/lib/focus-place';
import { GlyphButton, type GlyphButtonProps } from './glyph-button';

/**
 * As the `ref` of a button that removes what it stands in, it hands the focus to what takes that
 * place, but not the rest of a double click. React runs what this returns while the button is still
 * in the page.
 */
export const passFocusOn = (button: HTMLButtonElement | null) => {
  // Already when pressed: where rows have no identity, it is the last row's button that goes.
  button?.addEventListener('click', ignoreRestOfDoubleClick);
  return () => {
    button?.removeEventListener('click', ignoreRestOfDoubleClick);
    if (button === document.activeElement) returnFocusAfterCommit(placeOfFocus());
  };
};

/** Removes its own row, and passes the focus on. */
export const RemoveButton = (props: Omit<GlyphButtonProps, 'ref'>) => (
  <GlyphButton {...props} ref={passFocusOn} />
);
