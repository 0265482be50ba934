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
        if (target instanceof HTMLInputElement) settled ??= target.value;
      },
      true,
    );
  // After everything that closes on the key, such as a list that belongs to the field.
  window.addEventListener('keydown', ({ key, target, defaultPrevented, isComposing }) => {
    if (!(target instanceof HTMLInputElement && target.matches(ONE_LINE))) return;
    if (key === 'Enter') settled = target.value;
    if (key !== 'Escape' || defaultPrevented || isComposing || target.value === settled) return;
    // React overrides the setter of each field, and would not hear of the change.
    Reflect.set(HTMLInputElement.prototype, 'value', settled, target);
    target.dispatchEvent(new Event('input', { bubbles: true }));
  });
}
