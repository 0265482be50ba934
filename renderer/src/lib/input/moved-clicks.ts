/** A hand is never quite still; who moves further takes the press back. */
const REST_PX = 4;

/**
 * What was pressed is clicked, also when it has moved from under the pointer before the release, as
 * in a card whose data are still arriving. The browser would click only what surrounds both places.
 */
export function followMovedClicks(): void {
  let press: MouseEvent | undefined;
  const onPress = (event: MouseEvent) => {
    press = event;
  };
  const onClick = (event: MouseEvent) => {
    const { target: pressed, clientX, clientY } = press ?? event;
    press = undefined;
    // Enter and Space click as well, with nothing pressed.
    const isRelease = event.detail > 0;
    const way = Math.hypot(event.clientX - clientX, event.clientY - clientY);
    if (!isRelease || way > REST_PX || pressed === event.target) return;
    if (!(pressed instanceof Element && event.target instanceof Element)) return;
    if (!event.target.contains(pressed)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    pressed.dispatchEvent(new MouseEvent('click', event));
  };
  window.addEventListener('mousedown', onPress, true);
  window.addEventListener('click', onClick, true);
}
