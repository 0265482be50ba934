import type { ReactNode } from 'react';

/**
 * Lets a table scroll sideways by itself where room is short, so that the rest of the page stays.
 * Only there, since a box that scrolls takes the sticky head with it.
 */
export const TableScroller = ({ children }: { children: ReactNode }) => (
  <div className="@container">
    <div className="@max-4xl:overflow-x-auto">{children}</div>
  </div>
);
