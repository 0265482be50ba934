import { type ComponentType, memo } from 'react';
import { ErrorBoundary } from '@/components/error-boundary';
import { FirstVisitPanel } from '@/components/layout/first-visit-panel';

interface SidebarContentProps {
  contents: Readonly<Record<string, ComponentType | undefined>>;
  /** Undefined while the sidebar is hidden, so that nothing loads before it is seen. */
  shown: string | undefined;
}

/** One of several contents. Those seen before stay mounted, with their search and scroll state. */
export const SidebarContent = memo(function SidebarContent({
  contents,
  shown,
}: SidebarContentProps) {
  return Object.entries(contents).map(([name, Content]) => (
    <FirstVisitPanel key={name} active={name === shown}>
      {() => (
        <div hidden={name !== shown} className="flex min-h-0 flex-1 flex-col overflow-y-auto">
          <ErrorBoundary>{Content && <Content />}</ErrorBoundary>
        </div>
      )}
    </FirstVisitPanel>
  ));
});
