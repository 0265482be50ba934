/*
 * Shows the AI chat, the notifications or the messages in a pane to the right of the editor. The
 * layout store holds the chosen section, the width and the visibility; the pane's close button,
 * its dismissal and its resize handle write back to that store.
 */
import { useTranslation } from 'react-i18next';
import { GlyphButton } from '@/components/ui/glyph-button';
import { RIGHT_SIDEBAR_COMPONENTS, SIDEBAR_COMPONENTS } from '@/features/registry';
import { useLayoutStore } from '@/stores/layout-store';
import { SidePane } from './side-pane';
import { SidebarContent } from './sidebar-content';

/**
 * Built once outside the component, because SidebarContent is memoised and a new object on each
 * render would defeat that. The keys are the section names, which TITLE_KEYS has to match.
 */
const CONTENTS = { ...RIGHT_SIDEBAR_COMPONENTS, chat: SIDEBAR_COMPONENTS.chat };

const TITLE_KEYS = {
  ai: 'aiChat.shortTitle',
  notifications: 'nav.notifications',
  chat: 'nav.chat',
} as const;

export function RightSidebar() {
  const { t } = useTranslation();
  const visible = useLayoutStore((layout) => layout.rightSidebarVisible);
  const width = useLayoutStore((layout) => layout.rightSidebarWidth);
  const section = useLayoutStore((layout) => layout.rightSidebarSection);
  // Actions are read without subscribing, since only the three values above decide what is drawn.
  const { toggleRightSidebar, setRightSidebarWidth } = useLayoutStore.getState();
  const title = t(TITLE_KEYS[section]);
  return (
    <SidePane
      side="right"
      label={title}
      visible={visible}
      width={width}
      onResize={setRightSidebarWidth}
      onDismiss={toggleRightSidebar}
    >
      <header className="flex h-9 shrink-0 items-center justify-between border-hairline border-b pr-3 pl-4">
        <h2 className="truncate font-semibold">{title}</h2>
        <GlyphButton
          icon="arrow-right"
          label={t('desktopNav.hideSidebar')}
          onClick={toggleRightSidebar}
        />
      </header>
      <SidebarContent contents={CONTENTS} shown={visible ? section : undefined} />
    </SidePane>
  );
}
