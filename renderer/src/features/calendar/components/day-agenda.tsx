/*
 * Renders one day as a list: a heading with the date, then the day's events gathered under their
 * categories, or a notice when there are none. `DayAgenda` asks `linksOf` for the links of an
 * event and passes them to `AgendaRow`, which uses them both for the title and for the quick links
 * at the end of the row. Glyph, status and details come from the chip and detail components, so a
 * row is coloured and labelled by the same rules as a chip. No state is held here; everything
 * follows from the props.
 */
import { groupBy } from '@shared/core/group-by';
import { useTranslation } from 'react-i18next';
import { NoRecords } from '@/components/no-records';
import { cn } from '@/lib/cn';
import { formatWeekdayDayMonth } from '@/lib/format';
import type { EventLinks } from '../hooks/use-event-links';
import { CATEGORIES, type CalendarEvent, isCalledOff } from '../lib/calendar-event';
import { CalendarQuickLinks } from './calendar-quick-links';
import { EventGlyph } from './event-chip';
import { EventDetail, EventStatus } from './event-detail';

interface DayAgendaProps {
  clientId: string;
  day: string;
  events: readonly CalendarEvent[];
  linksOf: (event: CalendarEvent) => EventLinks;
}

export function DayAgenda({ clientId, day, events, linksOf }: DayAgendaProps) {
  const { t } = useTranslation();
  const date = formatWeekdayDayMonth(day);
  // Returns before the grouping: an empty list would otherwise leave a section with nothing but
  // its heading.
  if (events.length === 0) {
    return (
      <NoRecords
        clientId={clientId}
        from={day}
        title={t('clients.calendar.agendaEmptyTitle', { date })}
        description={t('clients.calendar.agendaEmptyDesc')}
      />
    );
  }
  return (
    <section aria-label={date} className="space-y-3">
      <h3 className="font-semibold">{date}</h3>
      {[...groupBy(events, ({ category }) => category)].map(([category, own]) => (
        <div key={category}>
          <h4 className="flex items-center gap-2 text-2xs text-foreground-subtle">
            <span
              className={cn('mx-0.75 size-2 rounded-full bg-current', CATEGORIES[category].ink)}
            />
            {t(`clients.calendar.category.${category}`)}
          </h4>
          {own.map((event) => (
            <AgendaRow key={event.id} event={event} links={linksOf(event)} />
          ))}
        </div>
      ))}
    </section>
  );
}

function AgendaRow({ event, links }: { event: CalendarEvent; links: EventLinks }) {
  // The title is a button only if the tab leads to a workout; with another target, or no tab, it
  // is plain text. A subtitle equal to the time is left out further down, as the row already shows
  // the time before the title.
  const { tab } = links;
  return (
    <div>
      <div className="flex min-h-8 items-center gap-2">
        <EventGlyph event={event} />
        {event.time && (
          <span className="figures text-2xs text-foreground-subtle">{event.time}</span>
        )}
        {tab?.target === 'workout' ? (
          <button
            type="button"
            title={tab.label}
            onClick={tab.open}
            className="rounded-inner text-left font-medium wrap-anywhere hover:underline"
          >
            {event.title}
          </button>
        ) : (
          <span className={cn('font-medium wrap-anywhere', isCalledOff(event) && 'line-through')}>
            {event.title}
          </span>
        )}
        <EventStatus event={event} />
        <span className="flex-1 text-foreground-muted">
          {event.subtitle !== event.time && event.subtitle}
        </span>
        <CalendarQuickLinks links={links} />
      </div>
      <div className="pl-5.5">
        <EventDetail event={event} />
      </div>
    </div>
  );
}
