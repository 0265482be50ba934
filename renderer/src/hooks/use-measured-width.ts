import { type RefCallback, useCallback, useState } from 'react';

export interface UseMeasuredWidthOptions {
  /** Used until the element has a width. */
  readonly initialWidth?: number;
  readonly minWidth?: number;
}

/**
 * The width of an element in whole pixels, known before the first paint:
 * `const [ref, width] = useMeasuredWidth()`, then `<div ref={ref}>`. Give the element
 * `contain-inline-size`, or what is drawn at that width keeps it from shrinking again.
 */
export function useMeasuredWidth({
  initialWidth = 600,
  minWidth = 240,
}: UseMeasuredWidthOptions = {}): [ref: RefCallback<Element>, width: number] {
  const [width, setWidth] = useState(Math.max(initialWidth, minWidth));

  const ref = useCallback(
    (element: Element | null) => {
      if (!element) return;
      const apply = (measured: number) => setWidth(Math.max(minWidth, Math.round(measured)));
      apply(element.getBoundingClientRect().width || initialWidth);
      if (typeof ResizeObserver === 'undefined') return;
      const observer = new ResizeObserver((entries) => {
        // A hidden tab reports 0, and will come back at the width it had.
        for (const { contentRect } of entries) if (contentRect.width > 0) apply(contentRect.width);
      });
      observer.observe(element);
      return () => observer.disconnect();
    },
    [initialWidth, minWidth],
  );

  return [ref, width];
}
