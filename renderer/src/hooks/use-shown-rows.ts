import { useEffect, useRef, useState } from 'react';

/**
 * The first rows of a long list, and a batch more whenever the element with `endRef` comes into
 * view. `onEnd` is called when it does so after the last row.
 */
export function useShownRows<Row>(rows: readonly Row[], batch: number, onEnd?: () => void) {
  const [count, setCount] = useState(batch);
  const endRef = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const showMore = count < rows.length ? () => setCount(count + batch) : onEnd;
    if (!showMore || !endRef.current) return;
    const observer = new IntersectionObserver((entries) => {
      if (entries.some((entry) => entry.isIntersecting)) showMore();
    });
    observer.observe(endRef.current);
    return () => observer.disconnect();
  }, [count, batch, rows.length, onEnd]);
  return { shown: rows.slice(0, count), endRef, showFirstBatch: () => setCount(batch) };
}
