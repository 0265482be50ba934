/*
 * Draws a calendar event as a small button and decides its colours. `lookOf` turns source,
 * outcomes and comparison into an ink and a tint; the glyph takes the ink, the chip the tint, so
 * the two agree wherever the glyph is used. `DraggableChip` wraps the same chip for sessions and
 * adds what dnd-kit needs through the button props that `EventChip` passes on.
 */
import { useDraggable } from '@dnd-kit/core';
import type { ComponentProps } from 'react';
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui';
import { cn } from '@/lib/cn';
import { CATEGORIES, type CalendarEvent, isCalledOff } from '../lib/calendar-event';
import { eventStatusLabel } from '../lib/event-status';

export interface ChipActions {
  /**
   * Called on a click, while `onDetail` answers the context menu. Both get the chip's element
   * along with the event.
   */
  onOpen: (event: CalendarEvent, chip: HTMLElement) => void;
  onDetail: (event: CalendarEvent, chip: HTMLElement) => void;
}

interface EventChipProps extends ComponentProps<'button'> {
  event: CalendarEvent;
  actions: ChipActions;
  showTime: boolean;
}

/** Without a plan there is nothing to judge, as their green, orange and red would. */
const JUDGED: ReadonlySet<CalendarEvent['category']> = new Set([
  'nutrition',
  'supplement',
  'workout',
]);

/**
 * The order of the checks matters. A diary of 464 of 2100 kcal with the outcome 'pending' has a
 * comparison that is not met, yet the first check returns the muted look before the last one could
 * colour it as a warning.
 */
function lookOf({ source, comparison, category, outcomes }: CalendarEvent) {
  const { ink, tint } = CATEGORIES[category];
  // Until a day is over, nothing has been missed on it.
  if (source === 'plan' || outcomes?.includes('pending'))
    return { ink: `${ink} opacity-50`, tint: 'bg-surface-2/60 text-foreground-muted' };
  // Nothing to compare with, or nothing was asked: the judged categories take the neutral look of
  // a note, the others keep their own colours.
  if (!comparison || outcomes?.includes('unasked'))
    return JUDGED.has(category) ? CATEGORIES.note : { ink, tint };
  return comparison.isMet
    ? { ink: 'text-success-ink', tint: 'bg-success-surface' }
    : { ink: 'text-warning-ink', tint: 'bg-warning-surface' };
}

export const EventGlyph = ({ event, size = 14 }: { event: CalendarEvent; size?: number }) => (
  <UIcon name={CATEGORIES[event.category].icon} size={size} className={lookOf(event).ink} />
);

/**
 * The remaining props are spread first, so a caller cannot replace the type, the title or the two
 * handlers, while `className` is merged last.
 */
export function EventChip({ event, actions, showTime, className, ...button }: EventChipProps) {
  const { title, subtitle, time } = event;
  const status = eventStatusLabel(useTranslation().t, event);
  return (
    <button
      {...button}
      type="button"
      data-chip={`${event.category}-${event.source}`}
      title={[title, subtitle, status].filter(Boolean).join(' · ')}
      onClick={({ currentTarget }) => actions.onOpen(event, currentTarget)}
      onContextMenu={(press) => {
        // Keeps the browser's own context menu from opening over the details.
        press.preventDefault();
        actions.onDetail(event, press.currentTarget);
      }}
      className={cn(
        // The focus ring overlaps the chips beside it.
        'relative flex w-full items-baseline gap-1 rounded-inner px-1 py-0.5 text-left text-2xs focus-visible:z-1',
        lookOf(event).tint,
        isCalledOff(event) && 'line-through',
        className,
      )}
    >
      <EventGlyph event={event} size={12} />
      <span className="min-w-0">
        <span className="block truncate">{showTime && time ? `${time} ${title}` : title}</span>
        {subtitle && <span className="block truncate text-foreground-muted">{subtitle}</span>}
        {/* Otherwise only the colour tells. */}
        {status && <span className="sr-only">{status}</span>}
      </span>
    </button>
  );
}

/** A performed workout, which can be moved to another day: by pointer, or by Space and arrows. */
export function DraggableChip(chip: EventChipProps) {
  // The event's `id` identifies the drag, whereas `entityId` is the session that has to be
  // changed; the two are kept apart.
  const { id, entityId: sessionId, dayKey } = chip.event;
  const { t } = useTranslation();
  // `data` travels with the drag, so the drop handler learns which session is moved and which day
  // it came from without searching the events.
  const { setNodeRef, attributes, listeners, transform } = useDraggable({
    id,
    data: { sessionId, dayKey },
    attributes: { roleDescription: t('sorting.handle') },
  });
  // `transform` is null unless this chip is being dragged. During a drag the chip follows it by
  // the offset and ignores the pointer; `touch-none` stops the browser from taking a touch drag
  // for scrolling.
  return (
    <EventChip
      {...chip}
      {...attributes}
      {...listeners}
      ref={setNodeRef}
      data-session={sessionId}
      className={cn('touch-none', transform && 'pointer-events-none z-dropdown opacity-50')}
      style={transform ? { transform: `translate(${transform.x}px, ${transform.y}px)` } : undefined}
    />
  );
}
