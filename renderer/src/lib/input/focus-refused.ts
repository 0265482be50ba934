/** Takes the keyboard to the first field that the form refuses, once its problem is on screen. */
export const focusRefused = (form: HTMLFormElement): void =>
  queueMicrotask(() => form.querySelector<HTMLElement>('[aria-invalid=true]')?.focus());
