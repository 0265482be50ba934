/*
 * Shows a rule in words and, in two of its three forms, its next dates. The plain line has the
 * words alone, the detailed form lists dates below them, and the badge opens a popover with them.
 * Both lists come from `upcoming`, which counts from the anchor day but starts at today. A blank
 * rule is settled first, before any text is made of it.
 */
import { useId, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { cn } from '@/lib/cn';
import {
  describeRule,
  dtstartFromDay,
  formatOccurrence,
  getUpcomingOccurrences,
  todayDtstart,
} from '@/lib/rrule/rrule-utils';
import { AnchoredPopover } from '../anchored-popover';
import { UIcon } from '../uicon';
import { useLayerEscape } from '../use-layer-escape';
import { useOutsidePress } from '../use-outside-press';
import { UpcomingChips } from './upcoming-chips';

export interface RRuleViewerProps {
  /** The text of the rule. */
  value: string | null | undefined;
  /**
   * A badge is the default. It is also the one form that shows nothing for a blank rule; the
   * others say that nothing recurs.
   */
  variant?: 'badge' | 'inline' | 'detail';
  /** The day that the rule counts from, as `YYYY-MM-DD` or a midnight in UTC; today when absent. */
  anchorDay?: string | Date | null;
  /** That of the plan, which the summary leaves to it. */
  lastDay?: string | null;
  /** How many of the next dates to list. */
  occurrenceCount?: number;
  className?: string;
}

/**
 * The anchor sets the phase of the rhythm. Every 2 weeks from Monday 2026-04-27, seen on
 * 2026-05-06, gives May 11 and May 25, not May 18. Without an anchor the count starts today.
 */
function upcoming({ value, anchorDay }: RRuleViewerProps, count: number): Date[] {
  const today = todayDtstart();
  return getUpcomingOccurrences(value, anchorDay ? dtstartFromDay(anchorDay) : today, today, count);
}

/** What a rule says, and when it applies next. */
export function RRuleViewer(props: RRuleViewerProps) {
  const { value, variant = 'badge', anchorDay, lastDay, occurrenceCount, className } = props;
  const { t } = useTranslation();
  // Covers null, undefined, an empty text and one of spaces.
  if (!value?.trim()) {
    if (variant === 'badge') return null;
    return (
      <span className={cn('text-foreground-muted', className)}>{t('rrule.noRecurrence')}</span>
    );
  }
  const text = describeRule(value, t, anchorDay, lastDay);
  // The badge is a component of its own because it needs state and effects, and hooks may not
  // follow the early returns above.
  if (variant === 'badge') return <RuleBadge {...props} text={text} />;

  const icon = <UIcon name="calendar" size={14} className="shrink-0" />;
  if (variant === 'inline') {
    return (
      <span title={value} className={cn('inline-flex min-w-0 items-center gap-1.5', className)}>
        {icon}
        <span className="truncate">{text}</span>
      </span>
    );
  }
  // Three dates unless the caller says otherwise; the popover of the badge has room for five.
  const occurrences = upcoming(props, occurrenceCount ?? 3);
  return (
    <div className={cn('flex flex-col gap-2', className)}>
      <p className="flex items-center gap-1.5">
        {icon}
        {text}
      </p>
      {occurrences.length > 0 && <UpcomingChips occurrences={occurrences} />}
    </div>
  );
}

function RuleBadge({ text, ...props }: RRuleViewerProps & { text: string }) {
  const { t } = useTranslation();
  const listId = useId();
  const badgeRef = useRef<HTMLButtonElement>(null);
  const listRef = useRef<HTMLDivElement>(null);
  const [open, setOpen] = useState(false);
  const close = () => setOpen(false);
  useLayerEscape(open, close);
  // The badge counts as inside along with the list. Otherwise a press on the open badge would
  // close the list, and the click that follows would open it again.
  useOutsidePress(open, [badgeRef, listRef], close);
  // Computed just while the list is open, so a page full of closed badges does no work for dates.
  // Opening it again reads the current day anew.
  const next = open ? upcoming(props, props.occurrenceCount ?? 5) : [];

  return (
    <>
      <button
        ref={badgeRef}
        type="button"
        title={text}
        aria-expanded={open}
        aria-controls={open ? listId : undefined}
        onClick={() => setOpen(!open)}
        className={cn(
          'inline-flex h-6 max-w-50 items-center gap-1 rounded-full bg-surface-2 px-2 font-medium text-foreground-muted hover:text-foreground',
          props.className,
        )}
      >
        <UIcon name="calendar" size={12} className="shrink-0" />
        <span className="truncate">{text}</span>
      </button>
      {open && (
        <AnchoredPopover
          id={listId}
          anchorRef={badgeRef}
          contentRef={listRef}
          role="region"
          aria-label={t('rrule.nextOccurrences')}
          className="px-3 py-2"
        >
          <p className="mb-1 text-2xs text-foreground-muted">{t('rrule.nextOccurrences')}</p>
          {next.length === 0 && <p>{t('rrule.noUpcomingOccurrences')}</p>}
          {next.map((occurrence) => (
            <p key={occurrence.getTime()}>{formatOccurrence(occurrence)}</p>
          ))}
        </AnchoredPopover>
      )}
    </>
  );
}
