import { enterValue } from './enter-value';
import { isNumberField } from './replace-numbers';

const ONE_LINE = 'input:not([type=checkbox], [type=radio], [type=range], [type=file])';

/**
 * Escape gives a field of one line back what was there before the user changed it, or what Enter has
 * settled since. A long text is too good to go with one key.
 */
export function restoreOnEscape(): void {
  // A form may fill a field that has the focus already, so what counts is there at the first touch.
  let settled: string | undefined;
  document.addEventListener('focusin', () => {
    settled = undefined;
  });
  for (const touch of ['keydown', 'pointerup'])
    document.addEventListener(
      touch,
      ({ target }) => {
        // What can't be read has an empty value, which would erase what is stored.
        if (target instanceof HTMLInputElement && !target.validity.badInput)
          settled ??= target.value;
      },
      true,
    );
  // After everything that closes on the key, such as a list that belongs to the field.
  window.addEventListener('keydown', ({ key, target, defaultPrevented, isComposing }) => {
    if (!(target instanceof HTMLInputElement && target.matches(ONE_LINE))) return;
    // Which may have led to another field, whose own value counts from now on.
    if (key === 'Enter') settled = undefined;
    else if (key !== 'Escape' || defaultPrevented || isComposing) return;
    else if (settled === undefined || target.value === settled) return;
    else enterValue(target, settled);
    // As on entry, the next figure replaces this one: 430 would become 430450.
    if (isNumberField(target) && target === document.activeElement) target.select();
  });
}
