/*
 * Heads the page of a workout session with its name, status, client, day and notes, and with
 * figures for active time, sets and volume. Most of it is derived from the session row and its
 * entries; the activity detail, read separately, adds the recorded workout name and recording
 * totals. An unfinished session also gets the rest countdown and a button to end it, which asks
 * for confirmation before the parent is told. The running clock sits in a component of its own.
 */
import { hasRecordingFigures } from '@shared/activity/session-recording';
import type { TableRow } from '@shared/sdk/table-row';
import { joinFacts } from '@shared/text/join-facts';
import {
  isSessionPaused,
  sessionActiveSeconds,
  sessionEndMs,
} from '@shared/training/session-clock';
import {
  isSessionFinished,
  resolveSessionDisplayStatus,
  sessionSetProgress,
} from '@shared/training/session-status';
import { resolveSessionDisplayName } from '@shared/training/session-views';
import { type ReactNode, type Ref, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, Button, ConfirmDialog } from '@/components/ui';
import { activityDetailQuery } from '@/features/cockpit/hooks/use-client-activity';
import {
  SessionNotes,
  SessionRecording,
} from '@/features/session-review/components/session-strips';
import { useClientTimezone } from '@/hooks/use-client-day';
import { useEditorTabTitle } from '@/hooks/use-editor-tab-title';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { useUnitSystem } from '@/hooks/use-unit-system';
import {
  calendarDatePart,
  formatDayMonth,
  formatNumber,
  formatTime,
  formatWeekdayDate,
  kgToDisplayWeight,
  NO_VALUE,
  weightUnitLabel,
} from '@/lib/format';
import { useQuery } from '@/lib/query/view-query';
import { useTimer } from '../hooks/use-timer';
import { formatDuration } from '../lib/session-format';
import { loggedTimes, type SessionEntry, type SetRow, volumeOf } from '../lib/session-writes';
import { type RestControl, RestCountdown } from './rest-countdown';
import { SessionStatusBadge } from './session-status-badge';

type Session = TableRow<'workout_sessions'>;

interface SessionHeaderProps {
  session: Session;
  entries: readonly SessionEntry[];
  /**
   * Filled while the countdown is mounted, which it is not once the session is finished.
   */
  restRef: Ref<RestControl>;
  /**
   * Called after the trainer has confirmed, not at the first click.
   */
  onFinish: () => void;
}

export function SessionHeader({ session, entries, restRef, onFinish }: SessionHeaderProps) {
  const { t } = useTranslation();
  const units = useUnitSystem();
  const nameOf = usePersonNameResolver();
  const { started_at, scheduled_date, user_id } = session;
  const timezone = useClientTimezone(user_id);
  const [isEnding, setEnding] = useState(false);
  const detail = useQuery(
    activityDetailQuery({ clientUserId: user_id ?? '', type: 'workout_session', key: session.id }),
  ).data;
  // Until the detail has loaded, or if it is of another kind, both are undefined and the header
  // does without them.
  const { summary, recording } = detail?.kind === 'workout_session' ? detail : {};
  const name = resolveSessionDisplayName(session, summary?.workout_name);
  // The actual start goes before the schedule. The schedule is cut down to its date, as a day
  // without a time of day must not shift with the time zone.
  const day = started_at ?? calendarDatePart(scheduled_date);
  // The same workout returns every week.
  useEditorTabTitle(name && joinFacts(formatDayMonth(day, '', timezone), name), user_id);
  const isFinished = isSessionFinished(session);
  // Serves both the figure in the header and the text of the confirmation, so the two agree.
  const progress = sessionSetProgress(entries);
  const sets = entries.flatMap((entry) => entry.sets);
  // The volume is summed first and converted once, so the rounding of single sets cannot add up.
  const volume = kgToDisplayWeight(volumeOf(sets), units);
  // Name and notes take the free width, and the figures wrap below when there is too little room.
  // The pause badge needs an unfinished session, whatever the pause state says.
  return (
    <header className="flex flex-wrap items-center gap-x-8 gap-y-2 border-hairline border-b px-6 py-3">
      <div className="min-w-64 flex-1">
        <div className="flex items-center gap-3">
          <h1 title={name ?? undefined} className="truncate font-semibold text-base">
            {name ?? t('workouts.sessionsPanel.workoutSession')}
          </h1>
          <SessionStatusBadge status={resolveSessionDisplayStatus(session)} />
          {!isFinished && isSessionPaused(session) && (
            <Badge variant="warning">{t('common.paused')}</Badge>
          )}
        </div>
        <p className="text-2xs text-foreground-muted">
          {joinFacts(
            nameOf(user_id),
            formatWeekdayDate(day, NO_VALUE, timezone),
            started_at &&
              t('workouts.session.startedAt', { time: formatTime(started_at, '', timezone) }),
          )}
        </p>
        <div className="max-h-24 overflow-y-auto">
          <SessionNotes session={session} />
        </div>
        {recording && hasRecordingFigures(recording) && <SessionRecording totals={recording} />}
      </div>
      {!isFinished && <RestCountdown ref={restRef} />}
      <Figure label={t('workouts.session.activeTime')}>
        <ActiveTime session={session} sets={sets} />
      </Figure>
      <Figure label={t('workouts.session.sets')}>
        {progress.completed}/{progress.total}
      </Figure>
      <Figure label={t('workouts.session.volume')}>
        {formatNumber(volume)} {weightUnitLabel(units)}
      </Figure>
      {!isFinished && (
        <Button variant="secondary" onClick={() => setEnding(true)}>
          {t('workouts.session.end')}
        </Button>
      )}
      <ConfirmDialog
        open={isEnding}
        variant="primary"
        title={t('workouts.session.end')}
        message={t('workouts.session.endMessage', { ...progress })}
        confirmLabel={t('workouts.session.end')}
        onCancel={() => setEnding(false)}
        onConfirm={() => {
          // Closes the dialog first, so it does not stay open while the parent finishes the
          // session.
          setEnding(false);
          onFinish();
        }}
      />
    </header>
  );
}

/**
 * A pair of term and value, so that a screen reader connects the label with its figure.
 */
const Figure = ({ label, children }: { label: string; children: ReactNode }) => (
  <dl>
    <dt className="text-2xs text-foreground-muted">{label}</dt>
    <dd className="figures font-semibold text-base">{children}</dd>
  </dl>
);

/**
 * Holds the timer itself, so a tick redraws this text and not the whole header.
 */
function ActiveTime({ session, sets }: { session: Session; sets: readonly SetRow[] }) {
  const isFinished = isSessionFinished(session);
  // The timer is switched off for a finished session, whose time no longer grows.
  const now = useTimer(!isFinished);
  // A finished session is measured up to its completion. For a running one the end is worked out
  // from the session, the times at which sets were logged and the current time.
  const seconds = sessionActiveSeconds(
    session,
    isFinished
      ? Date.parse(session.completed_at ?? '')
      : sessionEndMs(session, loggedTimes(sets), now),
  );
  // Compares with null, so that 0 seconds is still shown as a duration.
  return seconds === null ? NO_VALUE : formatDuration(seconds);
}
