import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useLayerEscape } from '@/components/ui/use-layer-escape';
import { cn } from '@/lib/cn';
import { ViewActivity } from '@/lib/query/view-activity';
import type { SidebarState } from './use-sidebar';

interface SidebarProps {
  title: string;
  state: SidebarState;
  children: ReactNode;
}

/** What one chooses from, beside the page that shows the choice. */
export function Sidebar({ title, state, children }: SidebarProps) {
  const { t } = useTranslation();
  const { isVisible, isOverlay, toggle } = state;
  const covers = isVisible && isOverlay;
  useLayerEscape(covers, toggle);
  return (
    <>
      {covers && <div className="absolute inset-0 z-overlay bg-backdrop" onPointerDown={toggle} />}
      <aside
        aria-label={title}
        hidden={!isVisible}
        className={cn(
          'flex w-65 shrink-0 flex-col border-hairline border-r bg-background',
          isOverlay && 'absolute inset-y-0 left-0 z-overlay',
        )}
      >
        <header className="flex h-9 shrink-0 items-center justify-between border-hairline border-b pr-3 pl-4">
          <h1 className="font-semibold">{title}</h1>
          <GlyphButton icon="arrow-left" label={t('desktopNav.hideSidebar')} onClick={toggle} />
        </header>
        <ViewActivity active={isVisible}>{children}</ViewActivity>
      </aside>
    </>
  );
}
