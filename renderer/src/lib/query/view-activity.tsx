import { createContext, type ReactNode, useContext } from 'react';

const Activity = createContext(true);

/** Whether the place of the calling component is on screen. */
export const useViewActive = (): boolean => useContext(Activity);

/**
 * Marks a subtree as shown or hidden. Hidden ones keep their state but read nothing; nothing
 * inside a hidden view can be shown again from within.
 */
export function ViewActivity({ active, children }: { active: boolean; children: ReactNode }) {
  const visible = useViewActive();
  return <Activity value={visible && active}>{children}</Activity>;
}
