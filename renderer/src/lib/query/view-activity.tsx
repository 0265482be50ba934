import { createContext, type ReactNode, useContext, useDeferredValue } from 'react';

const Activity = createContext(true);
const Querying = createContext(true);

/** Whether the place of the calling component is on screen. */
export const useViewActive = (): boolean => useContext(Activity);

/**
 * `useViewActive`, one background render later. Nearly every component holds a query, so switching
 * them together with the view would render two whole pages before the new one appears.
 */
export const useViewQuerying = (): boolean => useContext(Querying);

/**
 * Marks a subtree as shown or hidden. Hidden ones keep their state but fetch nothing; nothing
 * inside a hidden view can be shown again from within.
 */
export function ViewActivity({ active, children }: { active: boolean; children: ReactNode }) {
  const visible = useViewActive();
  const parentQueries = useViewQuerying();
  const queries = useDeferredValue(active);
  return (
    <Activity value={visible && active}>
      <Querying value={parentQueries && queries}>{children}</Querying>
    </Activity>
  );
}
