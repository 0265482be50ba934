import { enterValue } from './enter-value';
import { isNumberField } from './replace-numbers';

const isField = (target: EventTarget | null): target is HTMLInputElement =>
  target instanceof HTMLInputElement && target.matches(':read-write');

function replace(field: HTMLInputElement, value: string | undefined): void {
  if (value !== undefined && value !== field.value) enterValue(field, value);
  // As on entry, the next figure replaces this one: 430 would become 430450.
  if (isNumberField(field) && field === document.activeElement) field.select();
}

/**
 * Ctrl+Z gives a field of one line back what was there before the user changed it, and so does
 * Escape until Enter has settled it.
 */
export function undoInFields(): void {
  // A form may fill a field that has the focus already, so what counts is there at the first touch.
  let settled: string | undefined;
  // What was last entered, as the page shows it: any other value is a colleague's, to be kept.
  let entered: string | undefined;
  const touch = () => {
    const field = document.activeElement;
    // What can't be read has an empty value, which would erase what is stored.
    if (!isField(field) || field.validity.badInput) return;
    if (settled === undefined || field.value !== entered) settled = field.value;
  };
  // Not on a press: it may end in another field, and the page may show a colleague's change after it.
  document.addEventListener('keydown', touch, true);
  document.addEventListener('beforeinput', touch, true);
  document.addEventListener('focusin', () => {
    settled = undefined;
    entered = undefined;
  });
  // After everything that closes on the key, such as a list that belongs to the field.
  window.addEventListener('keydown', ({ key, target, defaultPrevented, isComposing }) => {
    if (!isField(target)) return;
    // Which may have led to another field, whose own value counts from now on.
    if (key === 'Enter') settled = undefined;
    else if (key !== 'Escape' || defaultPrevented || isComposing) return;
    if (key === 'Enter' || target.value === entered) replace(target, settled);
  });

  // The browser has one history for the whole page, and mixes what was typed into what the page has
  // filled in since. So its steps only tell which of two values is wanted.
  const changes = new WeakMap<EventTarget, Record<string, string>>();
  document.addEventListener('beforeinput', (event) => {
    const { inputType, target } = event;
    if (!isField(target) || !inputType.startsWith('history')) return;
    const isTyped = Object.values(changes.get(target) ?? {}).includes(target.value);
    if (!isTyped || target !== document.activeElement) event.preventDefault();
  });
  const follow = (event: Event) => {
    const { target, isTrusted } = event;
    if (!isField(target) || !isTrusted) return;
    const wanted = event instanceof InputEvent && changes.get(target)?.[event.inputType];
    if (typeof wanted === 'string') replace(target, wanted);
    else changes.set(target, { historyUndo: settled ?? target.value, historyRedo: target.value });
  };
  document.addEventListener('input', follow, true);
  window.addEventListener('input', ({ target }) => {
    if (isField(target)) entered = target.value;
  });
}
