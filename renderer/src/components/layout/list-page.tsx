/*
 * Gives a list a page header and lets the list fill that header with its own actions. The place
 * made here goes down through context, SidebarActions draws its buttons into the place's element
 * by a portal, and `takeIn` hangs that element into the header.
 */
import type { ReactNode } from 'react';
import { PageHeader } from '@/components/ui/page-header';
import { SidebarActionsPlace, useActionsPlace } from './sidebar-actions';

/** The list of a sidebar as a page of its own. */
export function ListPage({ title, children }: { title: string; children: ReactNode }) {
  // `true` asks for buttons with words; the first action is then the primary one.
  const { place, takeIn } = useActionsPlace(true);
  return (
    <div className="flex h-full flex-col">
      <PageHeader
        title={title}
        variant="compact"
        className="px-6"
        actions={<div ref={takeIn} className="*:flex *:gap-3" />}
      />
      <div className="flex min-h-0 max-w-160 flex-1 flex-col px-2">
        <SidebarActionsPlace value={place}>{children}</SidebarActionsPlace>
      </div>
    </div>
  );
}
