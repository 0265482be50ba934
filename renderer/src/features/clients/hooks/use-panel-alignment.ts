import { type RefObject, useEffect } from 'react';
import { tabStops } from '@/lib/input/tab-stops';

export interface PanelTarget {
  readonly panelId: string;
  readonly entityId?: string | undefined;
}

const USER_INPUT = ['wheel', 'touchstart', 'pointerdown', 'keydown'] as const;

export function scrollerOf(element: Element | null): Element | null {
  const parent = element?.parentElement;
  if (!parent) return document.scrollingElement;
  return /auto|scroll|overlay/.test(getComputedStyle(parent).overflowY)
    ? parent
    : scrollerOf(parent);
}

function elementOf(page: HTMLElement, { panelId, entityId }: PanelTarget) {
  const panel = page.querySelector(`[data-client-panel="${panelId}"]`);
  const rows = [...(panel?.querySelectorAll<HTMLElement>('[data-client-plan-id]') ?? [])];
  // What the jump has opened to be edited may be far below the panel's heading, which stays in view.
  const editor = panel?.querySelector('form:focus-within');
  return rows.find((row) => row.dataset.clientPlanId === entityId) ?? editor ?? panel;
}

/**
 * Holds the target under the page's header while content above it is still loading, until the user
 * takes over and `release` is called.
 */
export function usePanelAlignment(
  pageRef: RefObject<HTMLElement | null>,
  target: PanelTarget | undefined,
  release: () => void,
): void {
  useEffect(() => {
    const page = pageRef.current;
    if (!page || !target) return;
    const panel = elementOf(page, target);
    // An editor that the jump has opened has it already.
    if (panel && !panel.matches('form:focus-within'))
      tabStops(panel)[0]?.focus({ preventScroll: true });
    let frame = 0;
    let behavior: ScrollBehavior = 'smooth';
    const align = () => {
      cancelAnimationFrame(frame);
      frame = requestAnimationFrame(() => {
        elementOf(page, target)?.scrollIntoView({ block: 'start', behavior });
        behavior = 'instant';
      });
    };
    align();
    const sizes = new ResizeObserver(align);
    sizes.observe(page);
    const listening = new AbortController();
    for (const type of USER_INPUT) {
      addEventListener(type, release, { capture: true, passive: true, signal: listening.signal });
    }
    return () => {
      cancelAnimationFrame(frame);
      sizes.disconnect();
      listening.abort();
    };
  }, [pageRef, target, release]);
}
