import { useSortable } from '@dnd-kit/sortable';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui/uicon';
import { useConversation } from '@/features/chat/hooks/use-chat-queries';
import { cn } from '@/lib/cn';
import { requestCloseTab } from '@/lib/editors/close-tabs';
import { useEditorDirtyFlags } from '@/lib/editors/editor-registry';
import { type Tab, tabLabel } from '@/lib/tabs/tab';
import { isChatTab, tabIcon } from '@/lib/tabs/tab-types';
import { useChatStore } from '@/stores/chat-store';
import { useLayoutStore } from '@/stores/layout-store';
import { ICONS } from '@/styles/icon-names';
import { TabContextMenu } from './tab-context-menu';

const MIDDLE_BUTTON = 1;

/** A conversation's tab tells of its own messages, the other chat tabs of any that came meanwhile. */
function NewMessageDot({ tab: { type, params } }: { tab: Tab }) {
  const { t } = useTranslation();
  const hasArrived = useChatStore(({ newMessageIndicator }) => newMessageIndicator);
  const { conversation } = useConversation(params.conversationId ?? '');
  if (!(type === 'chat-conversation' ? conversation?.unreadCount : hasArrived)) return null;
  return (
    <span
      role="img"
      aria-label={t('notifications.newMessageBody')}
      className="size-1.5 shrink-0 rounded-full bg-accent"
    />
  );
}

/** One tab of the bar. It subscribes by itself, so a switch renders two tabs, not all of them. */
export function SortableTab({ paneId, tabId }: { paneId: string; tabId: string }) {
  const { t } = useTranslation();
  const tab = useLayoutStore(({ tabs }) => tabs[tabId]);
  const isActive = useLayoutStore(({ panes }) => panes.some((pane) => pane.activeTabId === tabId));
  const hasDraft = useEditorDirtyFlags(({ tabs }) => tabs[tabId]);
  const [menuAt, setMenuAt] = useState<{ x: number; y: number }>();
  const { node, setNodeRef, listeners, transform, transition, isDragging } = useSortable({
    id: tabId,
  });
  useEffect(() => {
    const tab = node.current;
    if (!isActive || !tab?.parentElement || typeof ResizeObserver === 'undefined') return;
    // Its title may come later and be longer, and the bar gets narrower with the window. The first
    // call comes once the new page has its layout: scrolling from here would force one of its own.
    const sizes = new ResizeObserver(() =>
      tab.scrollIntoView({ behavior: 'smooth', block: 'nearest' }),
    );
    sizes.observe(tab);
    sizes.observe(tab.parentElement);
    return () => sizes.disconnect();
  }, [isActive, node]);
  if (!tab) return null;

  const label = tabLabel(tab);
  const isDirty = tab.dirty || hasDraft;
  const icon = tab.icon && tab.icon in ICONS ? tab.icon : tabIcon(tab.type);
  const activate = () => useLayoutStore.getState().setActiveTab(paneId, tabId);
  return (
    <>
      <div
        {...listeners}
        ref={setNodeRef}
        id={`tab:${tabId}`}
        data-tab-id={tabId}
        role="tab"
        aria-label={label}
        aria-selected={isActive}
        tabIndex={isActive ? 0 : -1}
        title={label}
        // The page that is shown already keeps the focus.
        onMouseDown={(event) => isActive && event.preventDefault()}
        onClick={activate}
        onKeyDown={(event) => {
          if (event.key !== 'Enter' && event.key !== ' ') return;
          // The page takes the focus at once, and would type the key or press a button with it.
          event.preventDefault();
          activate();
        }}
        // On Linux it would go on to paste, into the field that has the focus once the tab is closed.
        onMouseUp={(event) => event.button === MIDDLE_BUTTON && event.preventDefault()}
        onAuxClick={({ button }) => button === MIDDLE_BUTTON && void requestCloseTab(tabId)}
        onContextMenu={(event) => {
          event.preventDefault();
          setMenuAt({ x: event.clientX, y: event.clientY });
        }}
        style={{ transform: transform ? `translateX(${transform.x}px)` : undefined, transition }}
        className={cn(
          'group flex max-w-56 shrink-0 items-center gap-2 border-hairline border-r pr-1.5 pl-3 -outline-offset-2',
          isActive ? 'bg-surface-1 font-medium' : 'text-foreground-muted hover:text-foreground',
          isDragging && 'z-sticky bg-surface-2',
        )}
      >
        {tab.pinned ? (
          <UIcon name="push-pin" size={14} label={t('shell.tabBar.pinned')} />
        ) : (
          <UIcon name={icon} size={14} />
        )}
        <span className="truncate">{label}</span>
        {isChatTab(tab) && !isActive && <NewMessageDot tab={tab} />}
        <span className="relative grid size-5 shrink-0 place-items-center">
          {isDirty && (
            <span
              role="img"
              aria-label={t('shell.tabBar.unsaved')}
              className="size-2 rounded-full bg-foreground-muted group-hover:opacity-0"
            />
          )}
          {/* For the pointer: a tab can hold no control, and the keyboard has Ctrl+W. */}
          <span
            aria-hidden
            title={t('layout.closeTab')}
            onPointerDown={(event) => event.stopPropagation()}
            onClick={(event) => {
              event.stopPropagation();
              void requestCloseTab(tabId);
            }}
            className={cn(
              'absolute inset-0 grid place-items-center rounded-inner hover:bg-surface-2 group-hover:opacity-100',
              (isDirty || !isActive) && 'opacity-0',
            )}
          >
            <UIcon name="close" size={14} />
          </span>
        </span>
      </div>
      {menuAt && <TabContextMenu at={menuAt} tab={tab} onClose={() => setMenuAt(undefined)} />}
    </>
  );
}
