/*
 * Shows one workout session with its exercises at the side and the chosen one in the middle, and
 * lets the trainer log sets, add or replace exercises and end the session. WorkoutSessionPage
 * reads the session and then its entries, and hands both to Tracker. Tracker makes one writer from
 * them, which the focus handling, the header's finish button and the focused entry share. It keeps
 * just the open picker as state of its own; which entry is focused comes from useFocusedEntry.
 */
import type { TableRow } from '@shared/sdk/table-row';
import { isSessionFinished } from '@shared/training/session-status';
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { AddRowButton, EmptyState } from '@/components/ui';
import { useAiChatViewDetails } from '@/features/ai/hooks/use-ai-chat-view-details';
import type { PageProps } from '@/features/contribution';
import { ExercisePickerModal } from '@/features/exercises/components/picker/exercise-picker-modal';
import { useTrainerSessionViewed } from '@/features/session-review/hooks/use-trainer-session-viewed';
import { useActorScope } from '@/hooks/use-actor-scope';
import { useEntityDetail } from '@/hooks/use-entity';
import { isFocusFree } from '@/lib/input/focus-place';
import { FocusedEntry } from '../components/focused-entry';
import type { RestControl } from '../components/rest-countdown';
import { SessionEntryButton } from '../components/session-entry-button';
import { SessionHeader } from '../components/session-header';
import { useEntryName } from '../hooks/use-entry-name';
import { useFocusedEntry } from '../hooks/use-focused-entry';
import { useSessionEntries, useSessionWriter } from '../hooks/use-session-tracker';
import { finishSession, isUnderWay, type NewEntry, type SessionEntry } from '../lib/session-writes';

/**
 * A missing sessionId becomes an empty string, so the hooks can run unconditionally, as React
 * requires.
 */
export function WorkoutSessionPage({ params: { sessionId = '' } }: PageProps) {
  const { t } = useTranslation();
  const scope = useActorScope();
  const session = useEntityDetail('workoutSessions', sessionId);
  const entries = useSessionEntries(sessionId);
  useTrainerSessionViewed(sessionId);
  // The entries are shown once the session row is there; a read that succeeds without a row ends
  // in the empty state. The key joins actor scope and session id, so that a change of either
  // mounts a new Tracker. Without it an open picker, the rest control and the focus would carry
  // over to the other session.
  return (
    <ReadView read={session}>
      {(row) =>
        row ? (
          <ReadView read={entries}>
            {(list) => <Tracker key={scope + sessionId} session={row} entries={list} />}
          </ReadView>
        ) : (
          <EmptyState icon="stopwatch" title={t('workouts.session.notFound')} />
        )
      }
    </ReadView>
  );
}

interface TrackerProps {
  session: TableRow<'workout_sessions'>;
  entries: readonly SessionEntry[];
}

function Tracker({ session, entries }: TrackerProps) {
  const { t } = useTranslation();
  const write = useSessionWriter(session, entries);
  const nameOf = useEntryName(entries);
  // What the hook returns beyond the four named values is passed on to FocusedEntry as it is, so a
  // new field of the hook becomes a prop there.
  const { focused, focus, add, swap, ...swapping } = useFocusedEntry(session.id, entries, write);
  // One value for both dialogs, so they can't be open at the same time; null means closed.
  const [picker, setPicker] = useState<'add' | 'replace' | null>(null);
  const closePicker = () => setPicker(null);
  // Connects two siblings: the header receives the ref, and the focused entry starts a rest
  // through it. Before the ref is filled, a request for a rest does nothing.
  const rest = useRef<RestControl>(null);
  // Takes away the button for adding exercises and is passed to the entry buttons. It doesn't stop
  // the logging, as sets may still be entered or corrected after the end.
  const isFinished = isSessionFinished(session);
  useAiChatViewDetails('workout_session', {
    clientId: session.user_id ?? undefined,
    contractId: session.client_contract_id ?? undefined,
    workoutId: session.workout_id ?? undefined,
  });

  // Takes both an exercise and an activity from the picker. The dialog closes at once, without
  // waiting for the write.
  function addPicked(entry: NewEntry): void {
    closePicker();
    void add(entry);
  }

  const page = useRef<HTMLDivElement>(null);
  // Runs once per mount and puts the cursor into the first input inside an element marked
  // data-open, so that typing can start right away. It holds back when the focus isn't free, and
  // does nothing if there is no such input.
  useEffect(() => {
    if (isFocusFree()) page.current?.querySelector<HTMLElement>('[data-open] input')?.focus();
  }, []);

  return (
    <div ref={page} className="flex h-full flex-col">
      <SessionHeader
        session={session}
        entries={entries}
        restRef={rest}
        onFinish={() => write(() => finishSession(session.id))}
      />
      <div className="flex min-h-0 flex-1">
        <nav
          aria-label={t('workouts.session.entries')}
          className="@container w-[min(25%,100%-740px)] min-w-52 max-w-85 space-y-1 overflow-y-auto border-hairline border-r p-4"
        >
          {entries.map((entry) => (
            <SessionEntryButton
              key={entry.row.id}
              entry={entry}
              name={nameOf(entry)}
              isFocused={entry === focused}
              isFinished={isFinished}
              onClick={() => focus(entry.row.id)}
            />
          ))}
          {!isFinished && (
            <AddRowButton onClick={() => setPicker('add')}>
              {t('workouts.session.addExercise')}
            </AddRowButton>
          )}
        </nav>
        {focused ? (
          <FocusedEntry
            session={session}
            entry={focused}
            name={nameOf(focused)}
            write={write}
            onReplace={() => setPicker('replace')}
            onRest={(seconds) => rest.current?.startRest(seconds)}
            isUnderWay={() =>
              isUnderWay(
                session,
                entries.flatMap(({ sets }) => sets),
              )
            }
            {...swapping}
          />
        ) : (
          <EmptyState className="flex-1" icon="dumbbell" title={t('workouts.session.noEntries')} />
        )}
      </div>
      {picker === 'add' && (
        <ExercisePickerModal
          clientUserId={session.user_id ?? undefined}
          onSelect={({ exerciseId }) => addPicked({ exerciseId })}
          onSelectActivity={(activityType) => addPicked({ activityType })}
          onCancel={closePicker}
        />
      )}
      {picker === 'replace' && focused && (
        <ExercisePickerModal
          clientUserId={session.user_id ?? undefined}
          replaceExerciseId={focused.row.exercise_id ?? undefined}
          onSelect={({ exerciseId }) => {
            // Closing comes before the comparison, so the dialog also goes away when the same
            // exercise is picked and no swap follows.
            closePicker();
            // The picker lists the exercise itself, too: whoever picks it keeps it.
            if (exerciseId !== focused.row.exercise_id) void swap(focused.row.id, exerciseId);
          }}
          onCancel={closePicker}
        />
      )}
    </div>
  );
}
