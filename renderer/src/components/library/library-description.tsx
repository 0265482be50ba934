import { type ReactNode, type SyntheticEvent, useEffect, useId, useRef, useState } from 'react';
import { AnchoredPopover } from '../ui/anchored-popover';

export interface LibraryDescriptionProps {
  description?: string | null | undefined;
  children: ReactNode;
  className?: string;
}

/** Shows a row's description on hover or focus, without changing its height or tab order. */
export function LibraryDescription({ description, children, className }: LibraryDescriptionProps) {
  const id = useId();
  const rowRef = useRef<HTMLDivElement>(null);
  const [isHovered, setHovered] = useState(false);
  const [isFocused, setFocused] = useState(false);
  const [isDismissed, setDismissed] = useState(false);
  const isVisible = Boolean(description?.trim()) && !isDismissed && (isHovered || isFocused);

  useEffect(() => {
    if (!isVisible) return;
    const dismiss = ({ key }: KeyboardEvent) => key === 'Escape' && setDismissed(true);
    document.addEventListener('keydown', dismiss);
    return () => document.removeEventListener('keydown', dismiss);
  }, [isVisible]);

  const isInRow = (target: EventTarget | null) =>
    target instanceof Node && rowRef.current?.contains(target) === true;
  // React also passes on the events of portals, such as the row's own menu.
  const begin = (set: (on: boolean) => void) => (event: SyntheticEvent) => {
    if (!isInRow(event.target)) return;
    set(true);
    setDismissed(false);
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only watches the controls inside
    <div
      ref={rowRef}
      className={className}
      aria-describedby={isVisible ? id : undefined}
      onPointerEnter={begin(setHovered)}
      onPointerLeave={() => setHovered(false)}
      onPointerDownCapture={() => setHovered(false)}
      onDragStartCapture={() => setHovered(false)}
      // After a press, the description would stay over the next rows.
      onFocus={(event) => event.target.matches(':focus-visible') && begin(setFocused)(event)}
      onBlur={({ relatedTarget }) => setFocused(isInRow(relatedTarget))}
    >
      {children}
      {isVisible && (
        <AnchoredPopover
          id={id}
          role="tooltip"
          anchorRef={rowRef}
          maxHeight={220}
          className="wrap-anywhere pointer-events-none max-w-[min(360px,calc(100vw-16px))] whitespace-break-spaces px-3 py-2 text-foreground-muted"
        >
          {description}
        </AnchoredPopover>
      )}
    </div>
  );
}
