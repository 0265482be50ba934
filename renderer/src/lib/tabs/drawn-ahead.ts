import { createContext } from 'react';

/**
 * Why a page is drawn before anybody sees it. A rehearsal leaves out the page's queries, since nobody
 * has asked for it.
 */
export type DrawingAhead = 'anticipation' | 'rehearsal';

/** Null for a page that is, or was, on screen. */
export const DrawnAhead = createContext<DrawingAhead | null>(null);
