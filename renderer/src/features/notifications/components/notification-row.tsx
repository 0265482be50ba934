/*
 * Draws one feed entry in two densities: compact puts the time beside the title, full puts it
 * below the text and adds a badge for the kind. A click on the main button unfolds the text and
 * also reports to the parent. Labels that depend on the current time go through `useAgingLabel`,
 * so they can change while the row stays mounted.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, type BadgeVariant } from '@/components/ui/badge';
import { RemoveButton } from '@/components/ui/remove-button';
import { UIcon } from '@/components/ui/uicon';
import { useAgingLabel } from '@/hooks/use-aging-label';
import { cn } from '@/lib/cn';
import { humanizeEnumValue } from '@/lib/enum-label';
import { formatLongWeekdayDate, formatTime } from '@/lib/format';
import { type FeedItem, iconForKind, type Severity } from '../lib/notification-feed';
import { feedTimeLabel, overrideDateLabel } from '../lib/wording';

const NEUTRAL = { badge: 'default', holder: 'bg-highlight' } as const;
const DANGER = { badge: 'danger', holder: 'bg-danger-surface text-danger-ink' } as const;

/**
 * `Record<Severity, …>` makes the compiler ask for a tone when a severity is added. `badge`
 * colours the kind's badge, `holder` the circle behind the icon while the entry is unread.
 */
const TONES: Readonly<Record<Severity, { badge: BadgeVariant; holder: string }>> = {
  info: NEUTRAL,
  success: { badge: 'success', holder: 'bg-success-surface text-success-ink' },
  warning: { badge: 'warning', holder: 'bg-warning-surface text-warning-ink' },
  error: DANGER,
  critical: DANGER,
};

export interface NotificationRowProps {
  item: FeedItem;
  density: 'compact' | 'full';
  onClick: () => void;
  onMarkRead: () => void;
  /**
   * The explicit `undefined` lets a parent pass the outcome of a condition, as the list does.
   */
  onDismiss?: (() => void) | undefined;
}

export function NotificationRow({
  item: { kind, severity, title, body, day, timestampMs, read },
  density,
  onClick,
  onMarkRead,
  onDismiss,
}: NotificationRowProps) {
  const { t } = useTranslation();
  // An announcement leads nowhere, and may be longer than its row.
  const [isWhole, setWhole] = useState(false);
  const tone = severity ? TONES[severity] : NEUTRAL;
  const isFull = density === 'full';
  const at = new Date(timestampMs);
  // Passed as a function, because the text has to be worked out anew as time goes by.
  const label = useAgingLabel(() => feedTimeLabel(timestampMs));
  // A `day` takes the place of the body and is worded afresh, so "tomorrow" turns into "today"
  // overnight. With neither, the text is empty and its paragraph is left out.
  const text = useAgingLabel(() => (day ? overrideDateLabel(day) : (body ?? '')));
  // Built once and placed according to density. `toISOString` throws on an invalid date, so
  // `timestampMs` has to be a valid time.
  const time = (
    <time
      dateTime={at.toISOString()}
      title={`${formatLongWeekdayDate(at)} ${formatTime(at)}`}
      className="figures block shrink-0 text-2xs text-foreground-muted"
    >
      {label}
    </time>
  );
  // The small buttons are siblings of the large one, since buttons can't be nested and a click on
  // them would otherwise open the entry as well. They lie over its right edge, where `pr-14` keeps
  // room.
  return (
    <div className="group relative flex rounded-control hover:bg-highlight">
      <button
        type="button"
        onClick={() => {
          setWhole(!isWhole);
          onClick();
        }}
        className="flex min-w-0 flex-1 gap-3 rounded-control py-2 pr-14 pl-4 text-left -outline-offset-2"
      >
        {!read && <span className="absolute top-5 left-1 size-1.5 rounded-full bg-accent" />}
        <span
          className={cn(
            'mt-0.5 grid size-7 shrink-0 place-items-center rounded-full',
            read ? 'text-foreground-muted' : tone.holder,
          )}
        >
          <UIcon name={iconForKind(kind)} size={14} />
        </span>
        <div className="min-w-0 flex-1">
          <div className="flex items-center gap-2">
            <span
              title={title}
              className={cn(
                isWhole ? 'wrap-anywhere' : 'truncate',
                !isFull && 'flex-1',
                read ? 'text-foreground-muted' : 'font-medium',
              )}
            >
              {title}
            </span>
            {!isFull && time}
            {isFull && kind && (
              <Badge variant={tone.badge}>
                {t(`notifications.kind.${kind}`, { defaultValue: humanizeEnumValue(kind) })}
              </Badge>
            )}
          </div>
          {text && (
            <p
              className={cn(
                'wrap-anywhere text-foreground-muted',
                !isWhole && 'line-clamp-2',
                !isFull && 'text-2xs',
              )}
            >
              {text}
            </p>
          )}
          {isFull && time}
        </div>
      </button>
      <div className="absolute top-1.5 right-1 flex">
        {onDismiss && (
          <span className="flex opacity-0 group-focus-within:opacity-100 group-hover:opacity-100">
            <RemoveButton icon="close" label={t('notifications.dismiss')} onClick={onDismiss} />
          </span>
        )}
        {!read && (
          <RemoveButton icon="checkmark" label={t('notifications.markRead')} onClick={onMarkRead} />
        )}
      </div>
    </div>
  );
}
