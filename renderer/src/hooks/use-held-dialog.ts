import { createContext, type RefObject, useContext, useLayoutEffect } from 'react';

/** How many things in the surrounding dialog keep it open. */
export const DialogHolds = createContext<RefObject<number> | null>(null);

/** While active, neither Escape nor the backdrop closes the dialog around the caller. */
export function useHeldDialog(active: boolean): void {
  const holds = useContext(DialogHolds);
  useLayoutEffect(() => {
    if (!active || !holds) return;
    holds.current += 1;
    return () => {
      holds.current -= 1;
    };
  }, [active, holds]);
}
