import { type Ref, useCallback, useLayoutEffect, useRef } from 'react';
import { placeOf, returnFocusAfterCommit } from '@/lib/focus-place';

/**
 * A browser takes the focus from a disabled button. One that was only busy gets it back, and one
 * that is gone when its work is done, such as that of a removed row, passes it on.
 */
export function useKeptFocus(disabled: boolean, given?: Ref<HTMLButtonElement>) {
  const button = useRef<HTMLButtonElement>(null);
  const hadFocus = useRef(false);
  useLayoutEffect(() => {
    const active = document.activeElement;
    // Without scrolling: the user may have turned to something else meanwhile.
    if (!disabled && hadFocus.current && active === document.body)
      button.current?.focus({ preventScroll: true });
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
