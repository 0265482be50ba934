import { createContext, type ReactNode, useContext } from 'react';

const StartsOnly = createContext(false);

/** Whether the calling component only starts its queries, and shows nothing of them. */
export const useStartsOnly = (): boolean => useContext(StartsOnly);

/**
 * For a component without content, which calls the hooks of others that are drawn later, so that
 * they have their data by then. It doesn't render for the responses, and so a query that needs
 * another's response starts with its own component.
 */
export const StartsQueries = ({ children }: { children: ReactNode }) => (
  <StartsOnly value>{children}</StartsOnly>
);
