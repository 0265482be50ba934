import { createContext } from 'react';

/** The id of the tab that a component is rendered in; null outside any tab. */
export const EditorTabContext = createContext<string | null>(null);

/** True in a panel that starts afresh when another of the client's contracts is chosen. */
export const EndsWithContractContext = createContext(false);

/** Present in a popped-out window only, whose tab has its record in another window. */
export const DetachedTabTitleContext = createContext<
  ((tabId: string, title: string) => void) | undefined
>(undefined);
