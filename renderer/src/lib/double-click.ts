const PRESSES = ['mousedown', 'click', 'dblclick'] as const;
/** Who removes several rows in a row, at the same place, presses less quickly. */
const DOUBLE_CLICK_MS = 250;

let firstPressAt = 0;
let isSecondPress = false;

/**
 * For what a click opens, closes or removes. The second press of a double click would otherwise hit
 * whatever has appeared under the pointer: the backdrop, which closes the dialog again, the same
 * button of the next row, or "Add set" in the plan that has just opened.
 */
export function ignoreRestOfDoubleClick(): void {
  firstPressAt = performance.now();
  isSecondPress = false;
  for (const press of PRESSES) window.addEventListener(press, ignore, true);
}

function ignore(event: MouseEvent): void {
  if (event.type === 'mousedown')
    isSecondPress = event.detail > 1 && performance.now() - firstPressAt < DOUBLE_CLICK_MS;
  if (isSecondPress) {
    event.preventDefault();
    event.stopImmediatePropagation();
  } else if (event.type === 'mousedown') {
    for (const press of PRESSES) window.removeEventListener(press, ignore, true);
  }
}
