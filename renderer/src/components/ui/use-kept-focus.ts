import { type Ref, useCallback, useLayoutEffect, useRef } from 'react';
import { ignoreRestOfDoubleClick } from '@/lib/double-click';
import { placeOf, returnFocusAfterCommit } from '@/lib/focus-place';

/**
 * A browser takes the focus from a disabled button. One that was only busy gets it back, though not
 * the rest of the double click that set it to work. One that is gone when its work is done, such as
 * that of a removed row, passes it on.
 */
export function useKeptFocus(disabled: boolean, given?: Ref<HTMLButtonElement>) {
  const button = useRef<HTMLButtonElement>(null);
  const hadFocus = useRef(false);
  useLayoutEffect(() => {
    const active = document.activeElement;
    const isFree = active === document.body || active === button.current;
    if (!disabled && hadFocus.current && isFree) {
      // Without scrolling: the user may be reading something else meanwhile.
      button.current?.focus({ preventScroll: true });
      ignoreRestOfDoubleClick();
    }
    hadFocus.current = disabled && active === button.current;
  }, [disabled]);
  useLayoutEffect(
    () => () => {
      if (hadFocus.current) returnFocusAfterCommit(placeOf(button.current));
    },
    [],
  );

  return useCallback(
    (element: HTMLButtonElement | null) => {
      button.current = element;
      if (typeof given === 'function') return given(element);
      if (given) given.current = element;
    },
    [given],
  );
}
