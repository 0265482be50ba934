/*
 * Draws the bell with its unread count and, while open, a popover with the first entries of the
 * feed. Whether it is open lives in the notification store rather than in the component. The feed
 * is read once in the bell and handed down, so badge, header and list show the same state.
 */
import { type RefObject, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { PopoverCard } from '@/components/ui/popover-card';
import { UIcon } from '@/components/ui/uicon';
import { screenTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';
import { type NotificationFeed, useNotificationFeed } from '../hooks/use-notification-feed';
import { useNotificationStore } from '../lib/notification-store';
import { NotificationList } from './notification-list';

/**
 * Caps the popover's rows, not the feed: of 35 entries 20 are listed, while the unread count isn't
 * cut to those rows.
 */
const COMPACT_LIMIT = 20;

/**
 * Reads the store at the moment of the call, so it needs no subscription and stays the same
 * function across renders.
 */
const close = () => useNotificationStore.getState().setOpen(false);

/** The bell of the status bar, with the latest of the feed behind it. */
export function NotificationCenter() {
  const { t } = useTranslation();
  const feed = useNotificationFeed();
  const isOpen = useNotificationStore((store) => store.isOpen);
  const bellRef = useRef<HTMLButtonElement>(null);
  // Zero shows no number, 99 shows as it is, and 100 becomes "99+"; the aria label keeps the exact
  // count.
  const { unreadCount } = feed;
  return (
    <>
      <button
        ref={bellRef}
        type="button"
        title={t('nav.notifications')}
        aria-label={t('notifications.bell', { unread: unreadCount })}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={useNotificationStore.getState().toggleOpen}
        className="figures -mr-2 flex h-6 items-center gap-1.5 rounded-control px-2 hover:text-foreground aria-expanded:bg-surface-2 aria-expanded:text-foreground"
      >
        <UIcon name="bell" size={14} />
        {unreadCount > 0 && (unreadCount > 99 ? '99+' : unreadCount)}
      </button>
      {isOpen && <FeedPopover feed={feed} bellRef={bellRef} />}
    </>
  );
}

interface FeedPopoverProps {
  feed: NotificationFeed;
  bellRef: RefObject<HTMLElement | null>;
}

/**
 * Mounted only while open, so rows that were unfolded are folded again at the next opening.
 */
function FeedPopover({ feed, bellRef }: FeedPopoverProps) {
  const { t } = useTranslation();
  return (
    <PopoverCard
      aria-label={t('nav.notifications')}
      anchorRef={bellRef}
      onClose={close}
      maxHeight={620}
      className="w-100"
    >
      <header className="sticky top-0 z-sticky flex h-11 items-center gap-2 border-hairline border-b bg-floating pr-2 pl-4">
        <h2 className="font-semibold">{t('nav.notifications')}</h2>
        <span className="flex-1 text-foreground-muted">
          {feed.unreadCount > 0 && t('notifications.unread', { unread: feed.unreadCount })}
        </span>
        <Button
          variant="ghost"
          size="sm"
          onClick={() => {
            // The popover's state doesn't depend on the active tab, so it has to be closed
            // explicitly.
            close();
            openTab(screenTab('notifications', 'nav.notifications'));
          }}
        >
          {t('notifications.showAll')}
        </Button>
      </header>
      <div className="p-1">
        <NotificationList feed={feed} density="compact" limit={COMPACT_LIMIT} onOpened={close} />
      </div>
    </PopoverCard>
  );
}
