const PRESSES = ['mousedown', 'click', 'dblclick'] as const;

/**
 * For what opens, closes or removes itself at a click. The second press of a double click would
 * otherwise hit whatever has appeared under the pointer: the backdrop, which closes the dialog
 * again, a gap in the new form, which takes the focus from its field, or the next row's button.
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
