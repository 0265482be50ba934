/** What somebody works on at a time. */
const PLACE = '[role$="dialog"], [data-client-panel], [role="tabpanel"]';

const isField = (target: EventTarget | null) =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement;

/** Lets Ctrl+Z take back what was typed into a long text, not its last letter, and nothing elsewhere. */
export function tameUndo(): void {
  // React copies every change into the default value, with which the browser begins a new step.
  document.addEventListener('focusin', ({ target }) => {
    if (target instanceof HTMLTextAreaElement)
      Object.defineProperty(target, 'defaultValue', { value: '', writable: true });
  });
  const typed = new WeakMap<EventTarget, string>();
  document.addEventListener(
    'input',
    ({ target, isTrusted }) => isTrusted && isField(target) && typed.set(target, target.value),
    true,
  );
  // The browser has one history for the whole page: once a message was empty again, the next step
  // would put an old weight back into a plan in another tab or behind the dialog. It would also mix
  // what was typed into what the page has filled in since, such as the next set's weight.
  document.addEventListener('beforeinput', (event) => {
    const { inputType, target } = event;
    if (!inputType.startsWith('history') || !isField(target)) return;
    const isElsewhere = target.closest(PLACE) !== document.activeElement?.closest(PLACE);
    if (isElsewhere || typed.get(target) !== target.value) event.preventDefault();
  });
}
