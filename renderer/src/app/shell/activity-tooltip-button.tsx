/*
 * Renders a button and, while it is hovered or focused, its title in a portal on the document's
 * body. The position is measured when the tooltip is shown and kept in state, where undefined
 * means hidden. The handlers for pointer and focus stand after the spread props, so they replace
 * any that a caller passes.
 */
import { type ComponentPropsWithoutRef, type SyntheticEvent, useId, useState } from 'react';
import { createPortal } from 'react-dom';
import { useKeyboard } from '@/hooks/use-keyboard';

const GAP = 8;
const BOTTOM_MARGIN = 20;

/** A button whose `title` floats at its right, outside the strip that would clip it. */
export function ActivityTooltipButton({ title, ...button }: ComponentPropsWithoutRef<'button'>) {
  const id = useId();
  const [place, setPlace] = useState<{ left: number; top: number }>();
  const hide = () => setPlace(undefined);
  const show = ({ currentTarget }: SyntheticEvent) => {
    const { right, top, height } = currentTarget.getBoundingClientRect();
    // The tooltip is centred on this height, which is kept 20 px clear of the window's lower edge.
    // In a window 800 px high, a button at 780 with a height of 24 has its middle at 792, and the
    // tooltip goes to 780.
    const middle = Math.min(top + height / 2, window.innerHeight - BOTTOM_MARGIN);
    // Without a title nothing is shown, rather than an empty box.
    if (title) setPlace({ left: right + GAP, top: middle });
  };
  useKeyboard('escape', hide, { enabled: place !== undefined, preventDefault: false });
  return (
    <>
      <button
        type="button"
        {...button}
        aria-describedby={place && id}
        onPointerEnter={show}
        onPointerLeave={hide}
        onFocus={show}
        onBlur={hide}
      />
      {place &&
        createPortal(
          <div
            id={id}
            role="tooltip"
            style={place}
            className="pointer-events-none fixed z-tooltip -translate-y-1/2 rounded-control bg-floating px-2 py-1 text-2xs shadow-floating"
          >
            {title}
          </div>,
          document.body,
        )}
    </>
  );
}
