/*
 * Draws one feed row as a button that unfolds its detail in place. The feed decides on the
 * subtitle, the day and the tab stop; the row itself keeps only whether it is open. Opening mounts
 * the detail and the link to the row's panel, and closing unmounts them again, so a row that was
 * never opened loads no detail.
 */
import type { ActivityFeedRow } from '@shared/activity/activity-feed';
import { memo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui';
import { cn } from '@/lib/cn';
import { formatDayShort } from '@/lib/period-captions';
import { ICON_SLUG_TO_UICON } from '../../lib/feed-filters';
import type { OpenPanel } from '../../lib/open-panel';
import { PanelLinks } from '../panel-links';
import { ActivityRowDetail } from './activity-row-detail';

interface ActivityFeedRowItemProps {
  row: ActivityFeedRow;
  /**
   * Null lets the title spread beyond its fixed column; any text keeps the title at that width, so
   * that subtitles line up from row to row.
   */
  subtitle: string | null;
  clientId: string;
  /** Under a header that spans several days. */
  showDay: boolean;
  /**
   * Puts the row in the Tab order. The other rows get tabIndex -1: they can still be focused by
   * script or click, but Tab passes over them.
   */
  isTabStop: boolean;
  onOpenPanel: OpenPanel;
}

/**
 * The memo compares props one by one, so when the tab stop moves, only the rows whose isTabStop
 * changes need to render. That holds as long as the parent passes the same onOpenPanel each time;
 * a new function per render would render every row again.
 */
export const ActivityFeedRowItem = memo(function ActivityFeedRowItem({
  row,
  subtitle,
  clientId,
  showDay,
  isTabStop,
  onOpenPanel,
}: ActivityFeedRowItemProps) {
  // Needed for the day in the right-hand caption. Its parts are filtered before they are joined,
  // so a row without a time shows the day alone and a row under a one-day header shows the time
  // alone, with no stray dot in either case.
  const { language } = useTranslation().i18n;
  // Kept per row, so several rows can be open at once. The state is lost when the row unmounts,
  // for instance when a filter takes it out of the list.
  const [isOpen, setOpen] = useState(false);
  return (
    <li data-event-type={row.type}>
      <button
        type="button"
        data-row={row.event_id}
        tabIndex={isTabStop ? 0 : -1}
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
        className="group -mx-2 flex h-8 w-[calc(100%+16px)] items-center gap-3 rounded-control px-2 text-left [content-visibility:auto] hover:bg-surface-2"
      >
        <UIcon name={ICON_SLUG_TO_UICON[row.icon]} className="text-foreground-muted" />
        <span className={cn('flex items-center gap-2', subtitle ? 'w-43 shrink-0' : 'min-w-0')}>
          <span title={row.title} className="truncate font-medium">
            {row.title}
          </span>
          {isOpen && <UIcon name="chevron-up" size={14} className="text-foreground-muted" />}
        </span>
        <span title={subtitle ?? undefined} className="flex-1 truncate text-foreground-muted">
          {subtitle}
        </span>
        <span className="figures shrink-0 text-2xs text-foreground-subtle">
          {[showDay && formatDayShort(row.day, language), row.time].filter(Boolean).join(' · ')}
        </span>
      </button>
      {isOpen && (
        <div className="space-y-1 pb-3 pl-7">
          <ActivityRowDetail row={row} clientId={clientId} />
          <PanelLinks panels={[row.deeplink.panel]} onOpenPanel={onOpenPanel} />
        </div>
      )}
    </li>
  );
});
