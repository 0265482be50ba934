/*
 * Renders a performed session: summary, recording figures, timeline, then one block per exercise
 * with its sets. The outer component works out what concerns the session as a whole, namely the
 * set columns in use and the superset labels, and hands each block its share. Callbacks run the
 * other way: a set table reports a media id and a set, and the outer component adds the details of
 * exercise, session and client before calling its own handler. If there is nothing to show, a
 * single line of text replaces it all.
 */
import type {
  SessionDetailExercise,
  SessionDetailSet,
  SessionDetailSummary,
} from '@shared/activity/activity-detail';
import type { SessionPersonalRecord } from '@shared/activity/activity-feed';
import {
  hasRecordingFigures,
  type SessionRecordingTotals,
} from '@shared/activity/session-recording';
import type { SetVideoReference } from '@shared/chat/set-video-reference';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, UIcon } from '@/components/ui';
import { WORKSPACE_EMBEDS } from '@/features/registry';
import { cn } from '@/lib/cn';
import { useTrainerSessionViewed } from '../hooks/use-trainer-session-viewed';
import {
  formatRpe,
  formatSpan,
  type SetColumns,
  supersetLabels,
  usedSetColumns,
} from '../lib/session-detail-format';
import { SessionRecording, SessionSummary } from './session-strips';
import { SetTable } from './set-table';
import { SessionTimeline } from './timeline/session-timeline';

/**
 * Taken from the shared record type so that the two can't drift apart. The value also completes
 * the translation key clients.cockpit.prKind, so a new kind needs a text there.
 */
type RecordKind = SessionPersonalRecord['kind'];

/**
 * Only the exercises are required. Without the optional parts the detail still renders, but leaves
 * out what depends on them.
 */
export interface SessionExerciseDetailProps {
  exercises: readonly SessionDetailExercise[];
  summary?: SessionDetailSummary | null;
  recording?: SessionRecordingTotals | null;
  /** The records set in this session, by its exercise; or by that of the catalogue. */
  prByExercise?: ReadonlyMap<string, RecordKind>;
  /**
   * Without it the blocks show no prescription, and opened videos carry no reference.
   */
  sessionId?: string;
  /**
   * Needed together with sessionId to build a video reference; one without the other gives none.
   */
  clientUserId?: string;
  /**
   * The reference is missing when the session or the client isn't known, so a handler must cope
   * with the media id alone.
   */
  onOpenVideo?: (mediaId: string, reference?: SetVideoReference) => void;
  /** Inside a popover: the detail scrolls within this height, and the timeline adapts to it. */
  maxHeightClass?: string;
}

/** The one rendering of a performed session, wherever it is opened. */
export function SessionExerciseDetail(props: SessionExerciseDetailProps) {
  const { exercises, summary, recording, prByExercise, sessionId, clientUserId } = props;
  const { onOpenVideo, maxHeightClass } = props;
  const { t } = useTranslation();
  // This and the two memos below must stay above the early return, because React needs the same
  // hooks in the same order on every render, including one with nothing to show.
  useTrainerSessionViewed(sessionId);
  // Worked out over all exercises and not per block, so every set table in the session gets the
  // same columns and they line up from one exercise to the next.
  const columns = useMemo(() => usedSetColumns(exercises), [exercises]);
  const letters = useMemo(() => supersetLabels(exercises), [exercises]);

  // Decides only whether the summary alone is worth showing. A note or a rating counts, start and
  // end times do not. The rating is compared with null, so a rating of 0 would count as present.
  const hasSummary =
    summary && (summary.notes || summary.trainer_notes || summary.overall_rating !== null);
  // All three sources must be empty for the short message. A session without exercises but with a
  // trainer's note, or with recording figures, still gets the full layout.
  if (exercises.length === 0 && !hasSummary && !hasRecordingFigures(recording)) {
    return <p className="text-2xs text-foreground-subtle">{t('clients.sessionDetail.noDetail')}</p>;
  }

  // Describes which set a video belongs to, so that it can be referred to outside this view. It
  // carries two exercise ids: session_exercise_id is the exercise as performed in this session,
  // exercise_id the one in the catalogue, which may be null and is then passed as undefined.
  const referenceOf = (exercise: SessionDetailExercise, set: SessionDetailSet, mediaId: string) =>
    sessionId && clientUserId
      ? {
          client_id: clientUserId,
          session_id: sessionId,
          session_exercise_id: exercise.id,
          set_id: set.id,
          media_id: mediaId,
          exercise_id: exercise.exercise_id ?? undefined,
          exercise_name: exercise.name,
          set_number: set.set_number,
        }
      : undefined;
  // A summary with only times does appear here once something else keeps the layout alive. For the
  // record badge the exercise's own id is tried first, then its catalogue id. If the map is keyed
  // by catalogue id and the same exercise was performed twice in the session, both blocks
  // therefore show the badge. The number is the position in the list, counted from 1. Scrolling is
  // switched on only together with a height limit.
  return (
    <div className={cn('space-y-2', maxHeightClass && 'overflow-y-auto', maxHeightClass)}>
      {summary && <SessionSummary summary={summary} />}
      {recording && hasRecordingFigures(recording) && <SessionRecording totals={recording} />}
      {exercises.length > 0 && (
        <SessionTimeline
          exercises={exercises}
          summary={summary}
          sessionId={sessionId}
          clientUserId={clientUserId}
        />
      )}
      {exercises.map((exercise, index) => (
        <ExerciseBlock
          key={exercise.id}
          exercise={exercise}
          number={index + 1}
          sessionId={sessionId}
          columns={columns}
          superset={letters.get(exercise.superset_id)}
          record={prByExercise?.get(exercise.id) ?? prByExercise?.get(exercise.exercise_id ?? '')}
          onOpenVideo={
            onOpenVideo &&
            ((mediaId, set) => onOpenVideo(mediaId, referenceOf(exercise, set, mediaId)))
          }
        />
      ))}
    </div>
  );
}

/**
 * Columns and onOpenVideo are not used by the block itself; they pass through to the set table.
 */
interface ExerciseBlockProps {
  sessionId: string | null | undefined;
  exercise: SessionDetailExercise;
  number: number;
  columns: SetColumns;
  superset: string | undefined;
  record: RecordKind | undefined;
  /**
   * Reports the set along with the media id, because the block's parent needs the set's id and
   * number for the reference.
   */
  onOpenVideo: ((mediaId: string, set: SessionDetailSet) => void) | undefined;
}

/**
 * Whatever isn't picked out by name lands in table and is spread onto SetTable. A prop added to
 * the interface must be destructured here unless the set table is meant to receive it.
 */
function ExerciseBlock({
  exercise,
  number,
  superset,
  record,
  sessionId,
  ...table
}: ExerciseBlockProps) {
  const { t } = useTranslation();
  // Renamed with a capital letter because JSX treats lower-case tags as plain HTML elements. The
  // registry entry may be absent, so it is checked before use.
  const { sessionPrescription: Prescription } = WORKSPACE_EMBEDS;
  const isSkipped = exercise.status === 'skipped';
  const rpe = formatRpe(exercise.average_rpe);
  const span = formatSpan(exercise.started_at, exercise.completed_at);
  // A skipped exercise is dimmed and badged, yet any sets it has are still listed. The dot between
  // RPE and duration appears only when both exist. The prescription needs a catalogue exercise as
  // well as a session, although it is looked up by the id of the performed exercise.
  return (
    <section className={cn('space-y-1 border-hairline border-t pt-2', isSkipped && 'opacity-60')}>
      <header className="flex items-center gap-2">
        <h4 className="truncate font-semibold">
          {number}. {exercise.name || t('clients.sessionDetail.unnamedExercise')}
        </h4>
        {superset && <Badge>{t('clients.sessionDetail.supersetBadge', { label: superset })}</Badge>}
        {record && (
          <Badge variant="success">
            <UIcon name="trophy" size={12} />
            {t(`clients.cockpit.prKind.${record}`)}
          </Badge>
        )}
        {isSkipped && <Badge variant="warning">{t('clients.sessionDetail.skipped')}</Badge>}
        <span className="figures ml-auto shrink-0 text-2xs text-foreground-muted">
          {rpe && <span title={t('clients.sessionDetail.averageRpe')}>Ø {rpe}</span>}
          {rpe && span && ' · '}
          {span && <span title={t('clients.sessionDetail.exerciseSpan')}>{span}</span>}
        </span>
      </header>
      {exercise.notes && <p className="text-foreground-muted">{exercise.notes}</p>}
      {Prescription && sessionId && exercise.exercise_id && (
        <Prescription sessionId={sessionId} sessionExerciseId={exercise.id} />
      )}
      {exercise.sets.length > 0 ? (
        <SetTable sets={exercise.sets} {...table} />
      ) : (
        <p className="text-2xs text-foreground-subtle">{t('clients.sessionDetail.noSets')}</p>
      )}
    </section>
  );
}
