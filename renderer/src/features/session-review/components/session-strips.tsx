/*
 * Renders the compact strips above a session's exercises: times, rating and notes in one, the
 * totals of matched recordings in the other. Values are formatted first, and an empty result then
 * decides that its part is left out. The notes are a component of their own, which needs nothing
 * but the two note fields and so works without a full summary.
 */
import type { SessionDetailSummary } from '@shared/activity/activity-detail';
import type { SessionRecordingTotals } from '@shared/activity/session-recording';
import type { RowFields } from '@shared/sdk/table-row';
import { use } from 'react';
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui';
import { ClientZoneContext } from '@/hooks/use-client-day';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { formatDistanceMeters, formatNumber } from '@/lib/format';
import { formatClock, formatSpan, trimNum } from '../lib/session-detail-format';

/**
 * Only the two note columns of the session row, so any object that has them can be passed, as
 * SessionSummary does with its summary.
 */
type Notes = RowFields<'workout_sessions', 'notes' | 'trainer_notes'>;

export function SessionNotes({ session }: { session: Notes }) {
  const { t } = useTranslation();
  // The first item of each pair is both the React key and the last part of the translation key.
  // The const assertion keeps it a literal, so the composed key can be type-checked.
  const notes = [
    ['clientNote', session.notes],
    ['trainerNote', session.trainer_notes],
  ] as const;
  // A null or empty note renders nothing, label included. Line breaks typed into a note are kept
  // by whitespace-pre-line.
  return notes.map(
    ([author, text]) =>
      text && (
        <p key={author} className="flex items-baseline gap-3">
          <span className="min-w-20 shrink-0 text-2xs text-foreground-subtle">
            {t(`clients.sessionDetail.${author}`)}
          </span>
          <span className="min-w-0 whitespace-pre-line wrap-anywhere">{text}</span>
        </p>
      ),
  );
}

export function SessionSummary({ summary }: { summary: SessionDetailSummary }) {
  const { t } = useTranslation();
  // SessionReview sets this zone from the client's id. Rendered outside such a provider, the
  // component gets the context's default.
  const timezone = use(ClientZoneContext);
  const start = formatClock(summary.started_at, timezone);
  const end = formatClock(summary.completed_at, timezone);
  // Takes no zone, unlike the two clock times, because the distance between two moments is the
  // same in every zone.
  const span = formatSpan(summary.started_at, summary.completed_at);
  const rating = trimNum(summary.overall_rating);
  // The line needs a start or a rating; an end time alone doesn't produce it. With a start but no
  // end, only the start is shown, otherwise the two are joined, as in 10:00–11:15. If there are no
  // notes either, the div has no children and empty:hidden removes it, so it leaves no gap in the
  // layout.
  return (
    <div className="empty:hidden">
      {(start || rating) && (
        <p className="figures flex h-5 items-center gap-4 text-2xs text-foreground-muted">
          {start && (
            <span
              title={t('clients.sessionDetail.sessionWindow')}
              className="flex items-center gap-1"
            >
              <UIcon name="clock" size={12} />
              {end ? `${start}–${end}` : start}
            </span>
          )}
          {span && <span>{span}</span>}
          {rating && (
            <span title={t('clients.sessionDetail.rating')} className="flex items-center gap-1">
              <UIcon name="star" size={12} />
              {rating}
            </span>
          )}
        </p>
      )}
      <SessionNotes session={summary} />
    </div>
  );
}

/** Never a pulse: the timeline shows that, behind its own consent check. */
export function SessionRecording({ totals }: { totals: SessionRecordingTotals }) {
  // Expects totals with at least one figure. It doesn't check this itself, and with none it would
  // show a heading and a note with nothing between them; SessionExerciseDetail calls
  // hasRecordingFigures first.
  const { t } = useTranslation();
  const system = useUnitSystem();
  const { distance_m: distance, elevation_gain_m: climb, recording_count: count } = totals;
  // Null stands for a value that wasn't measured and becomes false, which the filter removes. The
  // test is against null and not for truthiness, so a climb of 0 stays and reads "0 m". The names
  // double as translation keys under recording.
  const figures = (
    [
      ['distance', distance !== null && formatDistanceMeters(distance, system)],
      ['elevation', climb !== null && `${formatNumber(climb)} m`],
    ] as const
  ).filter(([, value]) => value);
  // The count picks the wording of the closing note: 1 speaks of the recording matched to the
  // session, while 3 says that the figures are the sum of 3 recordings.
  return (
    <div className="text-2xs text-foreground-muted">
      <p className="flex items-center gap-1.5 font-medium text-foreground">
        <UIcon name="run" size={12} />
        {t('clients.sessionDetail.recording.title')}
      </p>
      {figures.map(([name, value]) => (
        <span key={name} className="mr-4">
          <span className="figures font-medium text-foreground text-xs">{value}</span>{' '}
          {t(`clients.sessionDetail.recording.${name}`)}
        </span>
      ))}
      <p className="text-foreground-subtle">
        {t('clients.sessionDetail.recording.note', { count })}
      </p>
    </div>
  );
}
