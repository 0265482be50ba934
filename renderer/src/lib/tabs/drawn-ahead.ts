import { createContext } from 'react';

/**
 * How a page is drawn before anybody sees it: first what fills the screen, then all of it. A
 * rehearsal draws all at once and leaves out the page's queries, since nobody has asked for it.
 */
export type DrawingAhead = 'screenful' | 'whole' | 'rehearsal';

/** Null for a page that is, or was, on screen. */
export const DrawnAhead = createContext<DrawingAhead | null>(null);
