/*
 * Draws the header row with the logo, the app's name and the AI toggle, whose expanded state comes
 * from the layout store.
 */
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { useLayoutStore } from '@/stores/layout-store';
import { AiToggle } from './ai-toggle';

/** It has no window buttons: the system's own title bar above it does. */
export function TitleBar() {
  const showsAi = useLayoutStore(
    (layout) => layout.rightSidebarVisible && layout.rightSidebarSection === 'ai',
  );
  const toggleAi = () => {
    const layout = useLayoutStore.getState();
    layout.setRightSidebarSection('ai');
    // With the sidebar open on another section, choosing 'ai' is enough: toggling as well would
    // close it.
    if (showsAi || !layout.rightSidebarVisible) layout.toggleRightSidebar();
  };
  return (
    <header className="drag-region flex h-9 shrink-0 items-center border-hairline border-b pr-2">
      <img src="./logo.svg" alt="" className="h-5 w-18" />
      <span className="flex-1 pl-4 font-semibold">{BRAND_CONFIG.appName}</span>
      <AiToggle expanded={showsAi} onToggle={toggleAi} />
    </header>
  );
}
