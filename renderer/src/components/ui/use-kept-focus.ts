import { type Ref, useCallback, useLayoutEffect, useRef } from 'react';
import { ignoreQuickPress } from '@/lib/input/double-click';

const refuse = (event: Event) => {
  event.preventDefault();
  event.stopPropagation();
};

/**
 * A browser takes the focus from a disabled button, and with it the user's place in the page. One
 * that has the focus is therefore disabled by `aria-disabled` alone until the focus leaves it.
 */
export function useKeptFocus(disabled: boolean, given?: Ref<HTMLButtonElement>) {
  const ref = useRef<HTMLButtonElement>(null);
  useLayoutEffect(() => {
    const button = ref.current;
    if (!button || !disabled || document.activeElement !== button) return;
    const keep = (isKept: boolean) => {
      button.disabled = !isKept;
      button.setAttribute('aria-disabled', String(isKept));
    };
    // It stays on the button while the user is in another window.
    const leave = () => document.activeElement !== button && keep(false);
    keep(true);
    button.addEventListener('click', refuse);
    button.addEventListener('blur', leave);
    return () => {
      button.removeEventListener('click', refuse);
      button.removeEventListener('blur', leave);
      button.removeAttribute('aria-disabled');
      // Of the double click that set it to work.
      if (document.activeElement === button) ignoreQuickPress();
    };
  }, [disabled]);

  return useCallback(
    (element: HTMLButtonElement | null) => {
      ref.current = element;
      if (typeof given === 'function') return given(element);
      if (given) given.current = element;
    },
    [given],
  );
}
