const NUMBER_FIELD = 'input:is([type=number], [inputmode=decimal], [inputmode=numeric])';

/** Entering a number field selects its content, so that typing replaces it. */
export function replaceNumbersOnEntry(): void {
  let left: EventTarget | null = null;
  // A window that loses the focus keeps its active element, where the typing goes on afterwards.
  document.addEventListener('focusout', ({ target }) => {
    left = document.activeElement === target ? target : null;
  });
  document.addEventListener('focusin', ({ target }) => {
    const isNumber = target instanceof HTMLInputElement && target.matches(NUMBER_FIELD);
    if (isNumber && target !== left) target.select();
  });
}
