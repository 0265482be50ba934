import { enterValue } from './enter-value';
import { isNumberField } from './replace-numbers';

const isLine = (target: EventTarget | null): target is HTMLInputElement =>
  target instanceof HTMLInputElement && target.matches(':read-write');

const isText = (target: EventTarget | null): target is HTMLInputElement | HTMLTextAreaElement =>
  isLine(target) || target instanceof HTMLTextAreaElement;

function replace(field: HTMLInputElement, value: string | undefined): void {
  if (value !== undefined && value !== field.value) enterValue(field, value);
  // As on entry, the next figure replaces this one: 430 would become 430450.
  if (isNumberField(field) && field === document.activeElement) field.select();
}

/**
 * Ctrl+Z gives a field of one line back what was there before the user changed it, and so does
 * Escape until Enter has settled it. A long text is too good to go with one key.
 */
export function undoTyping(): void {
  // A form may fill a field that has the focus already, so what counts is there at the first touch.
  let settled: string | undefined;
  const touch = () => {
    const field = document.activeElement;
    // What can't be read has an empty value, which would erase what is stored.
    if (isLine(field) && !field.validity.badInput) settled ??= field.value;
  };
  // Not on a press: it may end in another field, and the page may show a colleague's change after it.
  document.addEventListener('keydown', touch, true);
  document.addEventListener('beforeinput', touch, true);
  document.addEventListener('focusin', ({ target }) => {
    settled = undefined;
    // React copies every change into the default value, with which the browser begins a new step.
    if (target instanceof HTMLTextAreaElement)
      Object.defineProperty(target, 'defaultValue', { value: '', writable: true });
  });
  // After everything that closes on the key, such as a list that belongs to the field.
  window.addEventListener('keydown', ({ key, target, defaultPrevented, isComposing }) => {
    if (!isLine(target)) return;
    // Which may have led to another field, whose own value counts from now on.
    if (key === 'Enter') settled = undefined;
    else if (key !== 'Escape' || defaultPrevented || isComposing) return;
    replace(target, settled);
  });

  // The browser has one history for the whole page, and mixes what was typed into what the page has
  // filled in since. In a field of one line, its steps only tell which of two values is wanted.
  const changes = new WeakMap<EventTarget, Record<string, string>>();
  // What the page has filled in, and how often typing has left it. In a long text, the steps from
  // before that would mix a message that was sent into the next one.
  const starts = new WeakMap<EventTarget, { readonly text: string; left: number }>();
  document.addEventListener('beforeinput', (event) => {
    const { inputType, target } = event;
    if (!isText(target)) return;
    const isTyped = Object.values(changes.get(target) ?? {}).includes(target.value);
    const start = (isTyped && starts.get(target)) || { text: target.value, left: 0 };
    starts.set(target, start);
    const isUndone = inputType === 'historyUndo' && !isLine(target) && start.left === 0;
    const isRefused = target !== document.activeElement || !isTyped || isUndone;
    if (inputType.startsWith('history') && isRefused) event.preventDefault();
    else if (inputType !== 'historyUndo' && target.value === start.text) start.left++;
  });
  const follow = (event: Event) => {
    const { target, isTrusted } = event;
    if (!isTrusted || !isText(target)) return;
    const kind = event instanceof InputEvent ? event.inputType : '';
    const start = starts.get(target);
    if (kind === 'historyUndo' && target.value === start?.text) start.left--;
    const wanted = changes.get(target)?.[kind];
    if (wanted !== undefined && isLine(target)) replace(target, wanted);
    else changes.set(target, { historyUndo: settled ?? target.value, historyRedo: target.value });
  };
  document.addEventListener('input', follow, true);
}
