const PRESSES = ['mousedown', 'click', 'dblclick'] as const;

/**
 * For what a click opens, closes or removes. The second press of a double click would otherwise hit
 * whatever has appeared under the pointer: the backdrop, which closes the dialog again, the same
 * button of the next row, or "Add set" in the plan that has just opened.
 */
export function ignoreRestOfDoubleClick(): void {
  for (const press of PRESSES) window.addEventListener(press, ignore, true);
}

function ignore(event: MouseEvent): void {
  if (event.detail > 1) {
    event.preventDefault();
    event.stopImmediatePropagation();
  } else if (event.type === 'mousedown') {
    for (const press of PRESSES) window.removeEventListener(press, ignore, true);
  }
}
