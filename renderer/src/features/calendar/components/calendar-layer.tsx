/*
 * Shows the calendar's single floating layer and closes it when its subject disappears. The layer
 * names a day and perhaps an event, and the event is looked up anew in "events" in each render, so
 * the popover follows fresh data. With an event it shows detail, status and links, and without one
 * it lists the day.
 */
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { formatWeekdayDayMonth } from '@/lib/format';
import type { EventLinks } from '../hooks/use-event-links';
import { type CalendarEvent, isLoggedSession } from '../lib/calendar-event';
import { CalendarPopover } from './calendar-popover';
import { CalendarQuickLinks } from './calendar-quick-links';
import { type ChipActions, EventChip, EventGlyph } from './event-chip';
import { EventDetail, EventStatus, SessionSetTable } from './event-detail';

/** The one thing that floats: an event's detail, or without an event the whole day's list. */
export interface Layer {
  readonly day: string;
  readonly eventId?: string;
  readonly anchor: HTMLElement;
}

interface CalendarLayerProps {
  layer: Layer;
  /**
   * Listed and counted without a filter by day, so the caller has to pass the events of the
   * layer's own day.
   */
  events: readonly CalendarEvent[];
  /**
   * How many events the day shows without the list. With a limit of 3 and 5 events, the list dims
   * the first three and leaves the last two at full strength. Once 3 or fewer remain, the list
   * closes.
   */
  chipLimit: number;
  clientId: string;
  actions: ChipActions;
  linksOf: (event: CalendarEvent) => EventLinks;
  onClose: () => void;
}

export function CalendarLayer({
  layer,
  events,
  chipLimit,
  clientId,
  actions,
  linksOf,
  onClose,
}: CalendarLayerProps) {
  const { t } = useTranslation();
  const event = events.find(({ id }) => id === layer.eventId);
  const date = formatWeekdayDayMonth(layer.day);
  // A sync may take away what the layer was opened for.
  const isGone = layer.eventId ? !event : events.length <= chipLimit;
  // The owner is told after the render, since changing its state during this one isn't allowed in
  // React. The return below already hides the layer in the meantime, and has to come after this
  // hook so that the hooks run in the same order each time.
  useEffect(() => {
    if (isGone) onClose();
  }, [isGone, onClose]);
  if (isGone) return null;

  const frame = { anchor: layer.anchor, onClose };
  // A named event that wasn't found has already returned above, so here a missing event means the
  // layer was opened for the whole day.
  if (!event) {
    const heading = (
      <>
        <h3 className="font-semibold">{date}</h3>
        <span className="text-2xs text-foreground-subtle">
          {t('clients.calendar.agendaCount', { count: events.length })}
        </span>
      </>
    );
    return (
      <CalendarPopover {...frame} label={date} heading={heading} className="space-y-0.5">
        {events.map((each, index) => (
          <EventChip
            key={each.id}
            event={each}
            actions={actions}
            showTime
            className={index < chipLimit ? 'opacity-60' : undefined}
          />
        ))}
      </CalendarPopover>
    );
  }
  // A logged session also gets its table of sets, which is why its popover is wider.
  const isSession = isLoggedSession(event);
  const heading = (
    <>
      <EventGlyph event={event} />
      <h3 className="truncate font-semibold">{event.title}</h3>
      <EventStatus event={event} />
    </>
  );
  return (
    <CalendarPopover
      {...frame}
      label={event.title}
      heading={heading}
      className={isSession ? 'w-160 max-w-[calc(100vw-16px)]' : undefined}
    >
      <p className="mb-1 text-2xs text-foreground-subtle">
        {[date, event.time, event.subtitle].filter(Boolean).join(' · ')}
      </p>
      <EventDetail event={event} />
      {isSession && <SessionSetTable clientUserId={clientId} sessionId={event.entityId} />}
      <div className="-mx-2 mt-1">
        <CalendarQuickLinks links={linksOf(event)} onLeave={onClose} />
      </div>
    </CalendarPopover>
  );
}
