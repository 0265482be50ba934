/**
 * Lets Ctrl+Z take back what was typed into a long text, not its last letter. React copies every
 * change into the element's default value, with which the browser begins a new step of undoing.
 */
export function undoTypingAtOnce(): void {
  document.addEventListener('focusin', ({ target }) => {
    if (target instanceof HTMLTextAreaElement)
      Object.defineProperty(target, 'defaultValue', { value: '', writable: true });
  });
}
