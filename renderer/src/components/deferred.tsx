import { type ReactNode, useDeferredValue } from 'react';

/** Renders updates of its children in the background, after the rest of the screen has followed. */
export const Deferred = ({ children }: { children: ReactNode }) => useDeferredValue(children);
