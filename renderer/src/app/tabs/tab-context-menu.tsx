/*
 * Offers pinning, popping out and closing for the tab that was right-clicked. It holds no state:
 * `SortableTab` keeps the position and mounts the menu while there is one.
 */
import { useTranslation } from 'react-i18next';
import { ContextMenu, type ContextMenuProps } from '@/components/ui/context-menu';
import {
  requestCloseAllTabs,
  requestCloseOtherTabs,
  requestCloseTab,
} from '@/lib/editors/close-tabs';
import { popOutTab } from '@/lib/tabs/pop-out';
import type { Tab } from '@/lib/tabs/tab';
import { useLayoutStore } from '@/stores/layout-store';

/**
 * Position and close handler pass straight through to `ContextMenu`.
 */
interface TabContextMenuProps extends Pick<ContextMenuProps, 'at' | 'onClose'> {
  tab: Tab;
}

export function TabContextMenu({ tab: { id, pinned }, ...menu }: TabContextMenuProps) {
  const { t } = useTranslation();
  // Chosen by the same `pinned` flag as the label below, so the entry does what it says. The
  // closing entries go through the `requestClose…` functions instead of the layout store.
  const togglePin = useLayoutStore((layout) => (pinned ? layout.unpinTab : layout.pinTab));
  return (
    <ContextMenu
      {...menu}
      aria-label={t('shell.tabBar.tabActions')}
      groups={[
        [
          {
            label: t(pinned ? 'layout.unpinTab' : 'layout.pinTab'),
            onSelect: () => togglePin(id),
          },
          { label: t('layout.popOut'), onSelect: () => void popOutTab(id) },
        ],
        [
          { label: t('layout.closeTab'), onSelect: () => void requestCloseTab(id) },
          { label: t('layout.closeOtherTabs'), onSelect: () => void requestCloseOtherTabs(id) },
          { label: t('layout.closeAllTabs'), danger: true, onSelect: requestCloseAllTabs },
        ],
      ]}
    />
  );
}
