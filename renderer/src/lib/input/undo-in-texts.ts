interface Typed {
  /** As typing has left it: anything else was filled in by the page. */
  text: string;
  /** What the page had filled in before that. */
  readonly start: string;
  /** How often typing has led away from the start, and wasn't undone. */
  changes: number;
}

/**
 * In a long text, Ctrl+Z takes back what was typed, not its last letter, and ends where the page has
 * filled it in: the steps before that would mix a message that was sent into the next one.
 */
export function undoInTexts(): void {
  // React copies every change into the default value, with which the browser begins a new step.
  document.addEventListener('focusin', ({ target }) => {
    if (target instanceof HTMLTextAreaElement)
      Object.defineProperty(target, 'defaultValue', { value: '', writable: true });
  });
  const texts = new WeakMap<EventTarget, Typed>();
  document.addEventListener('beforeinput', (event) => {
    const { inputType, target } = event;
    if (!(target instanceof HTMLTextAreaElement)) return;
    const { value } = target;
    const typed = texts.get(target);
    const isTyped = typed?.text === value;
    const isUndo = inputType === 'historyUndo';
    // The browser has one history for the whole page.
    const isOwn = isTyped && target === document.activeElement && !(isUndo && typed.changes === 0);
    if (inputType.startsWith('history') && !isOwn) event.preventDefault();
    else if (!isTyped) texts.set(target, { text: value, start: value, changes: 1 });
    else if (!isUndo && value === typed.start) typed.changes += 1;
  });
  const follow = (event: Event) => {
    const { target, isTrusted } = event;
    const typed = target && texts.get(target);
    if (!isTrusted || !typed || !(target instanceof HTMLTextAreaElement)) return;
    typed.text = target.value;
    const isUndone = event instanceof InputEvent && event.inputType === 'historyUndo';
    if (isUndone && typed.text === typed.start) typed.changes -= 1;
  };
  document.addEventListener('input', follow, true);
}
