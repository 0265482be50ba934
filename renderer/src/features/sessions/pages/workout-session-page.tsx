import type { TableRow } from '@shared/sdk/table-row';
import { joinFacts } from '@shared/text/join-facts';
import { activityTypeLabel, catalogLanguage } from '@shared/training/activity-catalogue';
import { prBaselineKey } from '@shared/training/personal-records';
import { isSessionFinished, resolveItemDisplayStatus } from '@shared/training/session-status';
import { toSessionExerciseView } from '@shared/training/session-views';
import { swapFollowUp } from '@shared/training/swap-follow-up';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { AddRowButton, Button, EmptyState, UIcon } from '@/components/ui';
import type { PageProps } from '@/features/contribution';
import { ExercisePickerModal } from '@/features/exercises/components/picker/exercise-picker-modal';
import { useExerciseCatalogNames } from '@/features/exercises/hooks/use-exercise-catalog';
import { useTrainerSessionViewed } from '@/features/session-review/hooks/use-trainer-session-viewed';
import { useAction } from '@/hooks/use-action';
import { useActorScope } from '@/hooks/use-actor-scope';
import { useEntityDetail } from '@/hooks/use-entity';
import { ipc, unwrap } from '@/lib/ipc';
import { trackUsage } from '@/lib/usage/reporting';
import type { RestControl } from '../components/rest-countdown';
import { SessionEntryButton } from '../components/session-entry-button';
import { SessionEntrySets } from '../components/session-entry-sets';
import { SessionHeader } from '../components/session-header';
import { SetVideoRecorder } from '../components/set-video-recorder';
import { usePrBaselines, useSessionEntries, useSessionWriter } from '../hooks/use-session-tracker';
import { refusalText } from '../lib/refusals';
import {
  addEntry,
  finishSession,
  type NewEntry,
  type SessionEntry,
  type SetRow,
} from '../lib/session-writes';

export function WorkoutSessionPage({ params: { sessionId = '' } }: PageProps) {
  const { t } = useTranslation();
  const scope = useActorScope();
  const session = useEntityDetail('workoutSessions', sessionId);
  const entries = useSessionEntries(sessionId);
  useTrainerSessionViewed(sessionId);
  return (
    <ReadView read={session}>
      {(row) =>
        row && !row.deleted_at ? (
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

function Tracker({
  session,
  entries,
}: {
  session: TableRow<'workout_sessions'>;
  entries: readonly SessionEntry[];
}) {
  const { t, i18n } = useTranslation();
  const write = useSessionWriter(session.id);
  const baselines = usePrBaselines(session.user_id);
  const names = useExerciseCatalogNames(entries.flatMap(({ row }) => row.exercise_id ?? []));
  const isFinished = isSessionFinished(session);
  // By id: after a swap two entries share one position.
  const [focusId, setFocusId] = useState(
    () =>
      entries.find(({ row }) => resolveItemDisplayStatus(row.status, true) === 'not_done')?.row.id,
  );
  const [picker, setPicker] = useState<'add' | 'replace' | null>(null);
  const [swapError, setSwapError] = useState<string | null>(null);
  // Not a row's state: looking at another exercise must not drop a clip or its upload.
  const [filming, setFilming] = useState<{ setId: string; title: string } | null>(null);
  const rest = useRef<RestControl>(null);
  const swapping = useAction();
  const focused = entries.find(({ row }) => row.id === focusId) ?? entries[0];
  const isActivity = Boolean(focused && toSessionExerciseView(focused.row, []).activityType);

  function nameOf({ row }: SessionEntry): string {
    const { activityType, exerciseName, exerciseId } = toSessionExerciseView(row, []);
    if (activityType) return activityTypeLabel(activityType, catalogLanguage(i18n.language));
    return exerciseName || names.get(exerciseId ?? '') || t('common.unknownExercise');
  }

  function film(entry: SessionEntry, { id, set_number }: SetRow): void {
    const set = t(`workouts.setEditor.${isActivity ? 'interval' : 'set'}.numbered`, {
      number: set_number ?? 0,
    });
    setFilming({ setId: id, title: joinFacts(t('workouts.session.video'), nameOf(entry), set) });
  }

  function add(entry: NewEntry): void {
    setPicker(null);
    void write(async () => setFocusId(await addEntry(session.id, entry)));
  }

  function swap(entryId: string, exerciseId: string): void {
    setPicker(null);
    setSwapError(null);
    void swapping.run(() =>
      write(async () => {
        try {
          const result = unwrap(
            await ipc.workouts.swapSessionExercise(session.id, entryId, exerciseId),
          );
          setFocusId(swapFollowUp(result).focusExerciseId ?? entryId);
          trackUsage('exercise_swapped', { by: 'staff', context: 'session' });
        } catch (error) {
          setSwapError(`${t('workouts.session.swapFailed')} ${refusalText(error)}`);
        }
      }),
    );
  }

  return (
    <div className="flex h-full flex-col">
      <SessionHeader
        session={session}
        entries={entries}
        restRef={rest}
        onFinish={() => write(() => finishSession(session.id))}
      />
      <div className="flex min-h-0 flex-1">
        <nav
          aria-label={t('workouts.session.entries')}
          className="w-1/4 min-w-52 max-w-85 space-y-1 overflow-y-auto border-hairline border-r p-4"
        >
          {entries.map((entry) => (
            <SessionEntryButton
              key={entry.row.id}
              entry={entry}
              name={nameOf(entry)}
              isFocused={entry === focused}
              isFinished={isFinished}
              onClick={() => {
                setFocusId(entry.row.id);
                setSwapError(null);
              }}
            />
          ))}
          {!isFinished && (
            <AddRowButton onClick={() => setPicker('add')}>
              {t('workouts.session.addExercise')}
            </AddRowButton>
          )}
        </nav>
        {focused ? (
          <section
            aria-label={nameOf(focused)}
            className="min-w-0 flex-1 space-y-3 overflow-y-auto px-6 py-4"
          >
            <div className="flex h-7 items-center justify-between">
              <h2 className="truncate font-semibold">{nameOf(focused)}</h2>
              {!isFinished && !isActivity && (
                <Button
                  variant="ghost"
                  size="sm"
                  loading={swapping.isBusy}
                  onClick={() => setPicker('replace')}
                >
                  <UIcon name="swap" size={14} />
                  {t('workouts.session.replaceExercise')}
                </Button>
              )}
            </div>
            {swapError && (
              <p role="alert" className="text-danger-ink">
                {swapError}
              </p>
            )}
            {filming && (
              <SetVideoRecorder
                {...filming}
                sessionId={session.id}
                write={write}
                onClose={() => setFilming(null)}
              />
            )}
            <SessionEntrySets
              sessionId={session.id}
              entry={focused}
              baseline={baselines.get(
                prBaselineKey(focused.row.exercise_id, focused.row.equipment_variant_id),
              )}
              isActivity={isActivity}
              isFinished={isFinished}
              write={write}
              onRest={(seconds) => rest.current?.startRest(seconds)}
              onRecord={filming ? null : (set) => film(focused, set)}
            />
          </section>
        ) : (
          <EmptyState className="flex-1" icon="dumbbell" title={t('workouts.session.noEntries')} />
        )}
      </div>
      {picker === 'add' && (
        <ExercisePickerModal
          clientUserId={session.user_id ?? undefined}
          onSelect={({ exerciseId }) => add({ exerciseId })}
          onSelectActivity={(activityType) => add({ activityType })}
          onCancel={() => setPicker(null)}
        />
      )}
      {picker === 'replace' && focused && (
        <ExercisePickerModal
          clientUserId={session.user_id ?? undefined}
          replaceExerciseId={focused.row.exercise_id ?? undefined}
          onSelect={({ exerciseId }) => swap(focused.row.id, exerciseId)}
          onCancel={() => setPicker(null)}
        />
      )}
    </div>
  );
}
