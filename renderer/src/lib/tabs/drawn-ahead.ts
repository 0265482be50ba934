import { createContext } from 'react';

/** How much of a page is drawn before anybody sees it: first what fills the screen, then the rest. */
export type DrawnExtent = 'screenful' | 'whole';

/** Null for a page that is, or was, on screen. */
export const DrawnAhead = createContext<DrawnExtent | null>(null);
