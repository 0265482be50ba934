export const isNumberField = (target: EventTarget | null): target is HTMLInputElement =>
  target instanceof HTMLInputElement &&
  target.matches('[type=number], [inputmode=decimal], [inputmode=numeric]');

/**
 * Entering a number field selects its content, so that typing replaces it. The first click into one
 * that had the focus from the start, as the first field of a form has, still enters it.
 */
export function replaceNumbersOnEntry(): void {
  let left: EventTarget | null = null;
  let entered: HTMLInputElement | null = null;
  let clicked: HTMLInputElement | null = null;
  const selectClicked = () => {
    if (clicked === document.activeElement) clicked?.select();
    clicked = null;
  };
  const listeners = {
    // A window that loses the focus keeps its active element, where the typing goes on afterwards.
    // Who comes back with a click there enters it anew.
    focusout({ target }: Event) {
      left = document.activeElement === target ? target : null;
    },
    focusin({ target }: Event) {
      entered = isNumberField(target) ? target : null;
      if (target !== left) entered?.select();
    },
    input() {
      entered = null;
    },
    // Also of a press that has slipped out of the field, whose click is its surroundings'.
    click() {
      clicked = entered;
      entered = null;
      // Only after this event does the browser put the caret into what was selected.
      setTimeout(selectClicked);
    },
    // In a busy page, the first key comes before any timer.
    keydown: selectClicked,
  };
  // Before any component, which may keep an event to itself.
  for (const [name, listen] of Object.entries(listeners))
    document.addEventListener(name, listen, true);
  // To drag across what is selected would carry it off into the next field, not select it anew.
  document.addEventListener('mousedown', ({ target, button, shiftKey }) => {
    if (button !== 0 || shiftKey || !(target instanceof HTMLInputElement)) return;
    // The browser would do so later, and select the number once more.
    if (isNumberField(target)) target.focus({ preventScroll: true });
    getSelection()?.removeAllRanges();
  });
}
