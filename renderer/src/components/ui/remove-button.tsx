import { ignoreQuickPress } from '@/lib/input/double-click';
import { GlyphButton, type GlyphButtonProps } from './glyph-button';

/**
 * As the `ref` of a button, it has a double click press that once. The rest would undo what was
 * done, or hit the next row.
 */
export const pressedOnce = (button: HTMLButtonElement | null) => {
  // Already when pressed: where rows have no identity, it is the last row's button that goes.
  button?.addEventListener('click', ignoreQuickPress);
  return () => button?.removeEventListener('click', ignoreQuickPress);
};

/** Removes its own row. */
export const RemoveButton = (props: Omit<GlyphButtonProps, 'ref'>) => (
  <GlyphButton {...props} ref={pressedOnce} />
);
