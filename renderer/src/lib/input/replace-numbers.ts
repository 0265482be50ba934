export const isNumberField = (target: EventTarget | null): target is HTMLInputElement =>
  target instanceof HTMLInputElement &&
  target.matches('[type=number], [inputmode=decimal], [inputmode=numeric]');

const ENDS_FIGURE = /^(Enter|Escape|ArrowUp|ArrowDown)$/;

/**
 * A figure typed into a number field replaces the one before. Only what goes on with a figure adds
 * to it, and a click begins a new one: nobody means a caret between two digits.
 */
export function replaceNumbersOnEntry(): void {
  let typed: EventTarget | null = null;
  // Also on the way back from another window, where the right figure was looked up.
  const onFocusIn = ({ target }: Event) => {
    typed = null;
    if (isNumberField(target)) target.select();
  };
  const onKeyDown = ({ target, key }: KeyboardEvent) => {
    if (!isNumberField(target)) return;
    // The page may have filled in another number since, such as 62,5 for 62.5 or what the client has
    // logged, and the browser puts the caret behind it.
    if (target !== typed) target.select();
    typed = ENDS_FIGURE.test(key) ? null : target;
  };
  // Before any component, which may keep an event to itself.
  document.addEventListener('focusin', onFocusIn, true);
  document.addEventListener('keydown', onKeyDown, true);
  document.addEventListener('mousedown', (event) => {
    const { target, button, shiftKey } = event;
    if (button !== 0 || !(target instanceof HTMLInputElement)) return;
    if (isNumberField(target)) {
      typed = null;
      // The browser would put the caret into what is selected.
      event.preventDefault();
      target.focus({ preventScroll: true });
      target.select();
    } else if (!shiftKey) {
      // To drag across what is selected would carry it off into the next field, not select it anew.
      getSelection()?.removeAllRanges();
    }
  });
  document.addEventListener('mouseup', (event) => {
    // Linux pastes what was last selected, and a wheel is easily pressed while it is turned.
    if (event.button === 1 && isNumberField(event.target)) event.preventDefault();
  });
}
