/*
 * Draws the tabs of a pane as a sortable, scrollable row and turns the end of a drag into a new
 * order or a separate window. The bar itself knows only tab ids; each `SortableTab` reads its own
 * data from the layout store. During a drag, the vertical distance decides whether the tear-off
 * hint shows, by the same threshold that later decides the drop. Arrow keys move the focus along
 * the row without switching pages.
 */
import {
  closestCenter,
  type DragEndEvent,
  PointerSensor,
  useSensor,
  useSensors,
} from '@dnd-kit/core';
import { horizontalListSortingStrategy, SortableContext } from '@dnd-kit/sortable';
import { type KeyboardEvent, memo, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useShallow } from 'zustand/react/shallow';
import { DragArea } from '@/components/ui/drag-area';
import { UIcon } from '@/components/ui/uicon';
import { formatShortcut } from '@/lib/input/shortcut';
import { popOutTab } from '@/lib/tabs/pop-out';
import { useLayoutStore } from '@/stores/layout-store';
import { SortableTab } from './sortable-tab';
import { isTornOff, resolveTabDrop } from './tab-drop';

/** A shorter press stays a click. */
const DRAG_START = { activationConstraint: { distance: 4 } };

/** The library's own announcements are English and read out tab ids. */
const silent = () => undefined;
const NO_ANNOUNCEMENTS = {
  announcements: {
    onDragStart: silent,
    onDragOver: silent,
    onDragEnd: silent,
    onDragCancel: silent,
  },
};

/**
 * Shared by the empty and the filled bar, so the page below does not jump when the first tab
 * opens.
 */
const BAR = 'flex h-9 shrink-0 shadow-[inset_0_-1px_var(--color-hairline)]';

/** The tabs of one pane. Dragging reorders them, or tears one off into a window of its own. */
export const TabBar = memo(function TabBar({ paneId }: { paneId: string }) {
  const { t } = useTranslation();
  // The filter builds a new array on each store change. `useShallow` compares the ids one by one,
  // so the bar renders again only if an id or the order changes, not for a new title. Ids without
  // a tab are left out, as they would draw nothing.
  const tabIds = useLayoutStore(
    useShallow(({ panes, tabs }) =>
      (panes.find(({ id }) => id === paneId)?.tabs ?? []).filter((id) => tabs[id]),
    ),
  );
  const [isTearing, setTearing] = useState(false);
  const sensors = useSensors(useSensor(PointerSensor, DRAG_START));
  // The tear-off hint renders the bar again in the middle of a drag; reusing these elements keeps
  // that from rendering each tab through its parent.
  const tabs = useMemo(
    () => tabIds.map((id) => <SortableTab key={id} paneId={paneId} tabId={id} />),
    [paneId, tabIds],
  );

  // With the order a, b, c, dropping a on c gives b, c, a. A vertical distance of 41 in either
  // direction pops the tab out, whatever lies under it, while 40 still reorders. A drop on itself
  // or on no target yields undefined and changes nothing.
  function onDragEnd({ active, over, delta }: DragEndEvent) {
    setTearing(false);
    const tabId = String(active.id);
    const drop = { tabId, overTabId: over?.id.toString(), distanceY: delta.y };
    const outcome = resolveTabDrop(tabIds, drop);
    if (outcome === 'pop-out') void popOutTab(tabId);
    else if (outcome) useLayoutStore.getState().reorderTabs(paneId, outcome);
  }

  // Stands below the hooks, which must run for an empty bar as well.
  if (tabIds.length === 0) {
    return (
      <div className={`${BAR} items-center justify-between px-4 text-2xs text-foreground-subtle`}>
        <span>{t('shell.tabBar.noOpenTabs')}</span>
        <span>{t('shell.tabBar.commandPaletteHint', { keys: formatShortcut('ctrl+k') })}</span>
      </div>
    );
  }
  return (
    <div className={BAR}>
      <DragArea
        sensors={sensors}
        collisionDetection={closestCenter}
        accessibility={NO_ANNOUNCEMENTS}
        onDragMove={({ delta }) => setTearing(isTornOff(delta.y))}
        onDragEnd={onDragEnd}
        onDragCancel={() => setTearing(false)}
      >
        <SortableContext items={tabIds} strategy={horizontalListSortingStrategy}>
          <div
            role="tablist"
            aria-label={t('shell.tabBar.openTabs')}
            onKeyDown={moveFocus}
            // A mouse wheel has no sideways direction.
            onWheel={({ currentTarget, deltaY }) => currentTarget.scrollBy(deltaY, 0)}
            className="flex min-w-0 flex-1 overflow-x-auto overflow-y-hidden [scrollbar-width:none]"
          >
            {tabs}
          </div>
        </SortableContext>
      </DragArea>
      {isTearing && (
        <p className="flex shrink-0 items-center gap-1.5 px-3 text-2xs text-accent-ink">
          <UIcon name="external-link" size={14} />
          {t('layout.tearOffHint')}
        </p>
      )}
    </div>
  );
});

/**
 * Moves only the focus; Enter or Space on the focused tab then activates it. It is needed because
 * inactive tabs have a `tabIndex` of -1 and the Tab key passes them by.
 */
function moveFocus({ key, altKey, currentTarget, target }: KeyboardEvent<HTMLElement>) {
  const tabs = [...currentTarget.querySelectorAll<HTMLElement>('[role="tab"]')];
  const at = target instanceof HTMLElement ? tabs.indexOf(target) : -1;
  // Both ends wrap. With three tabs, ArrowRight on the last gives 3 % 3 = 0, the first; ArrowLeft
  // on the first gives -1, which `at` reads as the last. Other keys give undefined.
  const next = { ArrowLeft: at - 1, ArrowRight: at + 1, Home: 0, End: -1 }[key];
  // `at` is -1 if the event did not come from a tab itself. Combinations with Alt are left alone.
  if (at >= 0 && next !== undefined && !altKey) tabs.at(next % tabs.length)?.focus();
}
