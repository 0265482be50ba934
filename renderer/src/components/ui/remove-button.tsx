import { placeOfFocus, returnFocusAfterCommit } from '@/lib/focus-place';
import { GlyphButton, type GlyphButtonProps } from './glyph-button';

/** React runs what this returns while the button is still in the page. */
const passFocusOn = (button: HTMLButtonElement | null) => () => {
  if (button === document.activeElement) returnFocusAfterCommit(placeOfFocus());
};

/** Removes its own row. The focus then goes on to what has taken the row's place. */
export const RemoveButton = (props: Omit<GlyphButtonProps, 'ref'>) => (
  <GlyphButton {...props} ref={passFocusOn} />
);
