import {
  createContext,
  type ReactNode,
  startTransition,
  useContext,
  useDeferredValue,
  useEffect,
  useState,
} from 'react';

const Activity = createContext(true);
/** True on screen. A hidden view has a number here, and renders again whenever that changes. */
const Querying = createContext<true | number>(true);

const hiddenViews = new Set<() => void>();

/**
 * Renders hidden views again with what the query cache holds now. Otherwise they would come back
 * with what they last showed, for the moment that their queries take to run again.
 */
export function renderHiddenViews(): void {
  startTransition(() => {
    for (const render of hiddenViews) render();
  });
}

/** Whether the place of the calling component is on screen. */
export const useViewActive = (): boolean => useContext(Activity);

/**
 * `useViewActive`, one background render later. Nearly every component holds a query, so switching
 * them together with the view would render two whole pages before the new one appears.
 */
export const useViewQuerying = (): boolean => useContext(Querying) === true;

/**
 * Marks a subtree as shown or hidden. Hidden ones keep their state but fetch nothing; nothing
 * inside a hidden view can be shown again from within.
 */
export function ViewActivity({ active, children }: { active: boolean; children: ReactNode }) {
  const visible = useViewActive();
  const parentQueries = useContext(Querying);
  const queries = useDeferredValue(active);
  const [renders, setRenders] = useState(0);
  useEffect(() => {
    if (active) return;
    const render = () => setRenders((count) => count + 1);
    hiddenViews.add(render);
    return () => void hiddenViews.delete(render);
  }, [active]);
  return (
    <Activity value={visible && active}>
      <Querying value={queries ? parentQueries : renders}>{children}</Querying>
    </Activity>
  );
}
