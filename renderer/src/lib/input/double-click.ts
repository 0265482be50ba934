/** Who removes several rows in a row, at the same place, presses less quickly. */
const DOUBLE_CLICK_MS = 250;

/** What acts when it is clicked. A text may be clicked twice, to mark a word. */
const CONTROLS =
  'a, button, label, summary, input:is([type=checkbox], [type=radio]), [role=option], [role=tab]';

/** The only control that may take the second press; `undefined` once none may. */
let pressed: Element | null | undefined;
/** From when on the second press is meant for whatever it hits. */
let meantFrom = Number.NEGATIVE_INFINITY;
let isRefused = false;
/** When Enter or Space was pressed, if nothing else has been since. */
let keyedAt = Number.NEGATIVE_INFINITY;

/**
 * The second press of a double click or of a key, and Enter while it is held, press nothing but what
 * was meant. Once a row has moved or gone, its neighbour's button would take them. What counts is when
 * they were pressed: a busy page gets to a quick second press late.
 */
export function refuseStrayPresses(): void {
  for (const press of ['mousedown', 'click', 'dblclick'] as const)
    window.addEventListener(press, refuseStrayClick, true);
  window.addEventListener('keydown', refuseStrayKey, true);
}

/**
 * For what a click opens, closes or turns into something else. The rest of a double click would
 * otherwise hit whatever has appeared under the pointer: the backdrop, which closes the dialog again,
 * "Add set" in the plan that has just opened, or "Send" where "Stop recording" was.
 */
export function ignoreRestOfDoubleClick(): void {
  pressed = undefined;
  // However slow a double click the system allows.
  meantFrom = Number.POSITIVE_INFINITY;
}

/** For what may be done to several rows in a row, such as removing them. */
export function ignoreQuickPress(): void {
  pressed = undefined;
  meantFrom = Math.max(meantFrom, performance.now() + DOUBLE_CLICK_MS);
}

function refuseStrayClick(event: MouseEvent): void {
  const { type, detail, target, timeStamp } = event;
  // Enter and Space click as well, with nothing pressed.
  if (type === 'click' && detail === 0) return;
  if (type === 'mousedown') {
    keyedAt = Number.NEGATIVE_INFINITY;
    const control = target instanceof Element ? target.closest(CONTROLS) : null;
    // In the field that a name has become, it marks a word. Beside a field it would take the focus away.
    const isText = target instanceof Element && target.matches(':read-write');
    const isStray = pressed === undefined || (control !== pressed && !isText);
    // What has only moved away, such as a note that was pinned, has left its place to another one.
    const isRest = pressed?.isConnected || timeStamp < meantFrom;
    isRefused = detail > 1 && isStray && isRest;
    if (!isRefused) {
      meantFrom = timeStamp + DOUBLE_CLICK_MS;
      // A second press would fold what the first one has opened.
      pressed = control?.hasAttribute('aria-expanded') ? undefined : control;
    }
  }
  if (isRefused) {
    event.preventDefault();
    event.stopImmediatePropagation();
  }
}

function refuseStrayKey(event: KeyboardEvent): void {
  const { key, repeat, shiftKey, target, timeStamp } = event;
  // In a text it goes on making lines, unless it sends that. With Shift, it never does.
  const texts = shiftKey ? 'textarea' : 'textarea:not([enterkeyhint])';
  const isText = target instanceof HTMLElement && target.matches(`${texts}, [contenteditable]`);
  const isPress = !isText && (key === 'Enter' || key === ' ');
  // What has opened since has the focus, and may be complete already, such as a holiday of one day.
  const isSecond = pressed === undefined && timeStamp - keyedAt < DOUBLE_CLICK_MS;
  if (isPress && (isSecond || (repeat && key === 'Enter'))) {
    event.preventDefault();
    // A field may take the key itself, log its set, and pass the next press on to the next set.
    event.stopPropagation();
  } else {
    keyedAt = isPress ? timeStamp : Number.NEGATIVE_INFINITY;
    pressed = null;
  }
}
