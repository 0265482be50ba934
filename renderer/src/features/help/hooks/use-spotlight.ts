import { useEffect, useState } from 'react';
import { reveal } from '@/lib/input/reveal';
import { isDialogInFront, type Spotlight, spotlightAround, visibleAnchor } from '../lib/spotlight';

/** Follows an anchor through every change of the page, measuring at most once a frame. */
export function useSpotlight(anchorName: string, clientId: string | undefined): Spotlight | null {
  const [spotlight, setSpotlight] = useState<Spotlight | null>(null);
  useEffect(() => {
    function measure(): void {
      const anchor = isDialogInFront() ? undefined : visibleAnchor(anchorName, clientId);
      const next = anchor ? spotlightAround(anchor.getBoundingClientRect(), window) : null;
      setSpotlight((now) => (JSON.stringify(now) === JSON.stringify(next) ? now : next));
    }
    let frame = 0;
    function schedule(): void {
      cancelAnimationFrame(frame);
      frame = requestAnimationFrame(measure);
    }
    const observer = new MutationObserver(schedule);
    observer.observe(document.body, {
      childList: true,
      subtree: true,
      attributeFilter: ['hidden', 'aria-hidden'],
    });
    const listening = new AbortController();
    // A panel that unfolds has its size only when the transition ends.
    for (const event of ['resize', 'scroll', 'transitionend']) {
      window.addEventListener(event, schedule, { capture: true, signal: listening.signal });
    }
    // In a low window the way to it may have scrolled the bar. A client's panels scroll by themselves.
    if (clientId === undefined) reveal(visibleAnchor(anchorName));
    schedule();
    return () => {
      cancelAnimationFrame(frame);
      observer.disconnect();
      listening.abort();
    };
  }, [anchorName, clientId]);
  return spotlight;
}
