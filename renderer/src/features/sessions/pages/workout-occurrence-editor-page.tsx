/*
 * Loads one workout on one date and lets its sets be edited as a draft that is saved for that day.
 * The outer component runs the query and mounts the editor once there is data; the editor hands
 * the latest target to the versioned draft and renders from the base and draft it gets back. Each
 * change of an exercise updates the draft, and a save sends it, reloads the target and then
 * reports success. Saves without a confirmed answer are remembered, because they affect both later
 * saves and which edits count as changes.
 */
import { joinFacts } from '@shared/text/join-facts';
import type {
  DatedPrescriptions,
  WorkoutOccurrenceTarget,
} from '@shared/training/workout-occurrence';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, ErrorState, PageHeader } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import type { PageProps } from '@/features/contribution';
import { moveBetweenCells } from '@/features/workouts/lib/cell-navigation';
import { useActorScope } from '@/hooks/use-actor-scope';
import { useClientDay } from '@/hooks/use-client-day';
import { useEditorTabTitle } from '@/hooks/use-editor-tab-title';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { showSuccessToast } from '@/lib/feedback';
import { formatDayMonth, formatWeekdayDate } from '@/lib/format';
import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { clientTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';
import { useLookupStore } from '@/stores/lookup-store';
import { OccurrenceExercise } from '../components/occurrence-exercise';
import { useVersionedDraft } from '../hooks/use-versioned-draft';
import { exerciseName } from '../lib/exercise-name';
import {
  isValidSet,
  loadedPrescription,
  type OccurrenceEdits,
  occurrenceSaveInput,
  withEdit,
} from '../lib/occurrence-draft';
import { refusalText, refusedRead } from '../lib/refusals';
import { changedSetsInWords } from '../lib/typed-targets';

/** Adjusts the sets of one workout on one day, and leaves the plan as it is. */
export function WorkoutOccurrenceEditorPage({
  params: { workoutId = '', contractId = '', date = '', clientId = '' },
}: PageProps) {
  // Used as the key below, so another actor, contract, workout or date mounts a fresh editor, and
  // neither a draft nor unanswered saves carry over.
  const sourceId = [useActorScope(), contractId, workoutId, date].join(':');
  const read = useIpcQuery(
    queryKeys.calendar.occurrence(contractId, workoutId, date),
    () =>
      ipc.workouts.getWorkoutOccurrenceTarget({ workoutId, clientContractId: contractId, date }),
    // The page shows why, also beside what is typed.
    { meta: { background: true } },
  );
  // Data is checked before the error: when a later read fails while earlier data is still there,
  // the editor stays mounted with what was typed and shows the error beside it.
  if (read.data)
    return (
      <OccurrenceEditor
        key={sourceId}
        sourceId={sourceId}
        clientId={clientId}
        target={read.data}
        readError={read.error}
        reload={read.refetch}
      />
    );
  return read.error ? <ErrorState {...refusedRead(read)} /> : <LoadingState />;
}

interface OccurrenceEditorProps {
  sourceId: string;
  clientId: string;
  target: WorkoutOccurrenceTarget;
  /**
   * Can be set although target is present, namely when a reload failed after an earlier success.
   */
  readError: Error | null;
  reload: () => Promise<unknown>;
}

function OccurrenceEditor({
  sourceId,
  clientId,
  target,
  readError,
  reload,
}: OccurrenceEditorProps) {
  const { t, i18n } = useTranslation();
  const units = useUnitSystem();
  const client = useLookupStore(({ getDisplayName }) => getDisplayName(clientId));
  const { today } = useClientDay(clientId);
  // Serves as the key of the scrolling area; raising it remounts the exercise rows and drops
  // whatever state they hold.
  const [resets, setResets] = useState(0);
  /** The server may have stored them, so that taking them back has to be saved, too. */
  const unanswered = useRef<DatedPrescriptions[]>([]);
  const editor = useVersionedDraft<WorkoutOccurrenceTarget, OccurrenceEdits>({
    target,
    // A single invalid set in any edited exercise yields the message for the whole draft.
    problemOf: (edits) =>
      Object.values(edits).every(({ sets }) => sets.every(isValidSet))
        ? null
        : t('workouts.nextTarget.invalid'),
    // Puts the draft into words, one line per changed set. It compares with the base passed in,
    // not with the latest target, so changes that arrived since don't appear as typed. Exercises
    // without an edit add nothing.
    wordsOf: (edits, base) =>
      base.exercises
        .flatMap((exercise) => {
          const { row } = exercise;
          const after = edits[row.id];
          if (!after) return [];
          const before = loadedPrescription(base, row);
          return changedSetsInWords(
            t,
            exerciseName(t, exercise, after, i18n.language),
            [before.sets, after.sets],
            row.kind === 'activity' ? 'interval' : 'set',
            units,
          );
        })
        .join('\n'),
    async send(edits, base) {
      // Takes both the base of the edits and the latest target, since the day's override may have
      // changed in between.
      const changes = occurrenceSaveInput(base, edits, target);
      // Copied before the push below, so a save lists the earlier unanswered ones but not itself.
      // If a first save fails, the second carries one entry here.
      const input = { ...changes, unanswered: [...unanswered.current] };
      // Recorded before the call: if it throws, the clearing below is not reached and these
      // prescriptions go along with the next save.
      unanswered.current.push(input.exercisePrescriptions);
      unwrap(await ipc.workouts.saveWorkoutOccurrence(input));
      unanswered.current = [];
      // Awaited, so the success message comes after the reload has settled.
      await reload();
      showSuccessToast(t('workouts.occurrence.saved'));
    },
  });
  const { base, draft, isSaving = false } = editor;
  const unavailable = readError !== null;
  // A failed read takes precedence over the draft's own error, as it also blocks editing and
  // saving.
  const error = unavailable ? refusalText(readError) : editor.error;
  useEditorTabTitle(joinFacts(formatDayMonth(base.identity.date), base.workout.name), clientId);

  function showException(): void {
    // The local sourceId is the plain workout id and hides the prop of that name, which is the
    // joined key of the editor.
    const { clientContractId: contractId, workoutId: sourceId, date } = base.identity;
    const day = { contractId, date, sourceId };
    openTab(clientTab(clientId, client ?? ''), { panel: 'workoutPlan', day });
  }
  function reset(): void {
    // Where the draft is not discarded, nothing else may happen: remounting the rows would lose
    // their state while the draft stays.
    if (!editor.discard()) return;
    setResets(resets + 1);
    void reload();
  }

  // Reset is also enabled without a draft while an error shows, because it reloads the target.
  // Save needs a draft and a readable target.
  return (
    <div className="flex h-full flex-col">
      <PageHeader
        variant="compact"
        className="px-6"
        title={joinFacts(base.workout.name, formatWeekdayDate(base.identity.date))}
        subtitle={joinFacts(client, t('workouts.occurrence.onlyThisDay'))}
        actions={
          <>
            <Button variant="ghost" onClick={showException}>
              {t('workouts.overrides.skipOrReplace')}
            </Button>
            <Button variant="ghost" disabled={isSaving || !(draft || error)} onClick={reset}>
              {t('workouts.occurrence.reset')}
            </Button>
            <Button loading={isSaving} disabled={!draft || unavailable} onClick={editor.save}>
              {t('common.save')}
            </Button>
          </>
        }
      />
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only handles the keys of its cells */}
      <div
        key={resets}
        onKeyDown={moveBetweenCells}
        className="gutter min-h-0 flex-1 space-y-6 overflow-y-auto py-4 pr-4 pl-6"
      >
        {error && (
          <p role="alert" className="text-danger-ink">
            {error}
          </p>
        )}
        {base.identity.date === today && (
          <p className="text-foreground-muted">{t('workouts.occurrence.loggedInApp')}</p>
        )}
        {base.exercises.length === 0 && (
          <p className="py-8 text-center text-foreground-muted">{t('workouts.editor.noEntries')}</p>
        )}
        {base.exercises.map((exercise, index) => (
          <OccurrenceExercise
            key={exercise.row.id}
            exercise={exercise}
            position={index + 1}
            prescription={draft?.[exercise.row.id] ?? loadedPrescription(base, exercise.row)}
            sourceId={sourceId}
            unavailable={unavailable}
            readOnly={isSaving || unavailable}
            onChange={(prescription) => {
              // While a save is unanswered, an edit is kept even if it equals the loaded values.
              // Say 8 repetitions became 5 and that save got no answer: typing 8 again must stay
              // in the draft, so that it can be sent to undo the 5.
              const edits =
                unanswered.current.length > 0
                  ? { ...draft, [exercise.row.id]: prescription }
                  : withEdit(base, draft ?? {}, exercise.row, prescription);
              // Just withEdit can leave no edits; the draft is then discarded instead of being
              // kept empty, which disables Save again.
              if (Object.keys(edits).length > 0) editor.change(edits);
              else editor.discard();
            }}
          />
        ))}
      </div>
    </div>
  );
}
