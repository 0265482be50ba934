export const isNumberField = (target: EventTarget | null): target is HTMLInputElement =>
  target instanceof HTMLInputElement &&
  target.matches('[type=number], [inputmode=decimal], [inputmode=numeric]');

let entered: HTMLInputElement | null = null;
let selected: HTMLInputElement | null = null;

function select(field: HTMLInputElement | null): void {
  selected = field;
  field?.select();
}

/** What is typed next replaces the number, also after one more click into it. */
export function enterNumber(field: HTMLInputElement): void {
  entered = field;
  select(field);
}

/**
 * Entering a number field selects its content, so that typing replaces it. The first click into one
 * that had the focus from the start, as the first field of a form has, still enters it.
 */
export function replaceNumbersOnEntry(): void {
  let left: EventTarget | null = null;
  const listeners = {
    // A window that loses the focus keeps its active element, where the typing goes on afterwards.
    // Who comes back with a click there enters it anew.
    focusout({ target }: Event) {
      left = document.activeElement === target ? target : null;
    },
    focusin({ target }: Event) {
      entered = isNumberField(target) ? target : null;
      if (target !== left) select(entered);
    },
    // The page may have filled in another number since, such as 62,5 for 62.5 or what the client has
    // logged, and the browser puts the caret behind it.
    keydown({ target }: Event) {
      // To select the text of a field that has been left would bring the focus back.
      if (target === selected) selected?.select();
      selected = null;
    },
    input(event: Event) {
      entered = null;
      // An arrow key that steps the number types nothing.
      const isTyped = event instanceof InputEvent || !isNumberField(event.target);
      select(isTyped ? null : event.target);
    },
  };
  // Before any component, which may keep an event to itself.
  for (const [name, listen] of Object.entries(listeners))
    document.addEventListener(name, listen, true);
  document.addEventListener('mousedown', (event) => {
    const { target, button, shiftKey } = event;
    if (button !== 0 || !(target instanceof HTMLInputElement)) return;
    selected = null;
    if (isNumberField(target)) target.focus({ preventScroll: true });
    if (target === entered) {
      // The browser would put the caret into what is selected.
      event.preventDefault();
      select(target);
      entered = null;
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
