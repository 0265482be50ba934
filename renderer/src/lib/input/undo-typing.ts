/** What somebody works on at a time. */
const PLACE = '[role$="dialog"], [data-client-panel], [role="tabpanel"]';

/** Lets Ctrl+Z take back what was typed into a long text, not its last letter, and nothing elsewhere. */
export function tameUndo(): void {
  // React copies every change into the default value, with which the browser begins a new step.
  document.addEventListener('focusin', ({ target }) => {
    if (target instanceof HTMLTextAreaElement)
      Object.defineProperty(target, 'defaultValue', { value: '', writable: true });
  });
  // The browser has one history for the whole page: once a message was empty again, the next step
  // would put an old weight back into a plan in another tab or behind the dialog.
  document.addEventListener('beforeinput', (event) => {
    const { inputType, target } = event;
    if (!inputType.startsWith('history') || !(target instanceof Element)) return;
    if (target.closest(PLACE) !== document.activeElement?.closest(PLACE)) event.preventDefault();
  });
}
