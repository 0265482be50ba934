import { createContext } from 'react';

/** The id of the tab that a component is rendered in; null outside any tab. */
export const EditorTabContext = createContext<string | null>(null);

/** Present in a popped-out window only, whose tab has its record in another window. */
export const DetachedTabTitleContext = createContext<
  ((tabId: string, title: string) => void) | undefined
>(undefined);
