import { createContext, type ReactNode, useContext } from 'react';
import { createPortal } from 'react-dom';
import { useViewActive } from '@/lib/query/view-activity';

/** The place for buttons in a sidebar's heading; none in a page. */
export const SidebarActionsPlace = createContext<HTMLElement | undefined>(undefined);

/** The buttons of a list: in the heading of its sidebar, or here where the list is a page. */
export function SidebarActions({ children }: { children: ReactNode }) {
  const place = useContext(SidebarActionsPlace);
  const isShown = useViewActive();
  if (!place) return children;
  return isShown && createPortal(children, place);
}
