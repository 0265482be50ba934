import { useState } from 'react';

/**
 * Whether the form has been open. As the `autoFocus` of the button that it replaces, this gives the
 * keyboard its place back when the form closes.
 */
export function useWasOpen(isOpen: boolean): boolean {
  const [wasOpen, setWasOpen] = useState(isOpen);
  if (isOpen && !wasOpen) setWasOpen(true);
  return wasOpen;
}
