/*
 * Shows what lies behind a calendar event: its status as a badge, its lines and items as a list,
 * and the sets of a workout session. The first two draw only what the event already carries, while
 * `SessionSetTable` reads the session's detail through a query and leaves the states of that read
 * to `ReadView`.
 */
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Badge } from '@/components/ui';
import { activityDetailQuery } from '@/features/cockpit/hooks/use-client-activity';
import { SessionReview } from '@/features/session-review/components/session-review';
import { cn } from '@/lib/cn';
import { useQuery } from '@/lib/query/view-query';
import type { CalendarEvent } from '../lib/calendar-event';
import { eventStatusLabel } from '../lib/event-status';

export function EventStatus({ event }: { event: CalendarEvent }) {
  // Without a label no badge is drawn, so callers can place this component unconditionally.
  const label = eventStatusLabel(useTranslation().t, event);
  return (
    label && <Badge variant={event.source === 'plan' ? 'secondary' : undefined}>{label}</Badge>
  );
}

/**
 * `lines` and `items` are optional functions, called only when the detail is drawn. A label serves
 * as the key of its line, so labels must be unique within an event.
 */
export const EventDetail = ({ event: { lines, items } }: { event: CalendarEvent }) => (
  <ul className="text-2xs text-foreground-muted wrap-anywhere">
    {lines?.().map(({ label, value }) => (
      <li key={label} className="flex gap-2 whitespace-pre-line">
        <span className="min-w-28 shrink-0">{label}:</span>{' '}
        <span className="text-foreground">{value}</span>
      </li>
    ))}
    {items?.().map(({ id, title, meta, status }) => (
      <li key={id} className={cn(status === 'skipped' && 'line-through')}>
        {meta ? `${title} — ${meta}` : title}
      </li>
    ))}
  </ul>
);

/** Shares its cache entry with the feed's expansion of the same session. */
export function SessionSetTable({
  clientUserId,
  sessionId,
}: {
  clientUserId: string;
  sessionId: string;
}) {
  const { t } = useTranslation();
  const read = useQuery(
    activityDetailQuery({ clientUserId, type: 'workout_session', key: sessionId }),
  );
  // The query can describe several kinds of activity. The check on `kind` narrows the type so that
  // the detail can be spread into `SessionReview`; any other kind draws nothing.
  return (
    <ReadView read={read}>
      {(detail) =>
        detail.kind === 'workout_session' && (
          <>
            <h4 className="mt-3 mb-1 font-semibold">{t('clients.calendar.sets.title')}</h4>
            <SessionReview
              {...detail}
              sessionId={sessionId}
              clientUserId={clientUserId}
              maxHeightClass="max-h-52 px-2 -mx-2"
            />
          </>
        )
      }
    </ReadView>
  );
}
