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
  // A field also loses the focus for a moment when a colleague moves its row: the figure goes on.
  const selectOld = ({ target }: Event) => {
    if (target !== typed && isNumberField(target)) target.select();
  };
  const onKeyDown = (event: KeyboardEvent) => {
    // The page may have filled in another number since, such as 62,5 for 62.5 or what the client has
    // logged, and the browser puts the caret behind it.
    selectOld(event);
    typed = ENDS_FIGURE.test(event.key) ? null : event.target;
  };
  // Before any component, which may keep an event to itself.
  document.addEventListener('focusin', selectOld, true);
  document.addEventListener('keydown', onKeyDown, true);
  // The right figure may have been looked up in another window.
  window.addEventListener('blur', () => {
    typed = null;
  });
  document.addEventListener('mousedown', (event) => {
    const { target, button, shiftKey } = event;
    if (button !== 0) return;
    typed = null;
    if (isNumberField(target)) {
      // The browser would put the caret into what is selected.
      event.preventDefault();
      target.focus({ preventScroll: true });
      target.select();
    } else if (!shiftKey && target instanceof HTMLInputElement) {
      // To drag across what is selected would carry it off into the next field, not select it anew.
      getSelection()?.removeAllRanges();
    }
  });
  document.addEventListener('mouseup', (event) => {
    // Linux pastes what was last selected, and a wheel is easily pressed while it is turned.
    if (event.button === 1 && isNumberField(event.target)) event.preventDefault();
  });
}
