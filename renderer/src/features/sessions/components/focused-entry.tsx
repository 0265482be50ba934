/*
 * Shows the exercise entry that is being tracked: its name, a button to replace the exercise, the
 * video recorder and the sets. What must outlive a single set row is kept here and passed down,
 * namely the set being filmed and the map of unstored values. A set row asks for filming through a
 * callback, which opens the recorder above the rows until it is closed.
 */
import type { TableRow } from '@shared/sdk/table-row';
import { joinFacts } from '@shared/text/join-facts';
import { isSessionFinished } from '@shared/training/session-status';
import { toSessionExerciseView } from '@shared/training/session-views';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import type { SetRowContext } from '../hooks/use-session-set';
import { usePrBaseline } from '../hooks/use-session-tracker';
import type { SessionEntry, SetRow } from '../lib/session-writes';
import { SessionEntrySets } from './session-entry-sets';
import { SetVideoRecorder } from './set-video-recorder';

/**
 * The four picked members are not used one by one here: they travel on to the sets as the rest
 * props, and the recorder gets write as well.
 */
interface FocusedEntryProps
  extends Pick<SetRowContext, 'write' | 'onRest' | 'goOn' | 'isUnderWay'> {
  session: TableRow<'workout_sessions'>;
  entry: SessionEntry;
  name: string;
  /** The entry that is getting another exercise, which would also get what is logged meanwhile. */
  swappingId: string | undefined;
  swapError: string | undefined;
  onReplace: () => void;
}

/** The entry that is being tracked. It stays mounted while the trainer looks at another one. */
export function FocusedEntry({
  session,
  entry,
  name,
  swappingId,
  swapError,
  onReplace,
  ...shared
}: FocusedEntryProps) {
  const { t } = useTranslation();
  const baseline = usePrBaseline(session, entry.row);
  // Not a row's state: looking at another exercise must not drop a clip or its upload.
  const [filming, setFilming] = useState<{ setId: string; title: string } | null>(null);
  // The initializer makes one Map for as long as this component is mounted. Changing its contents
  // does not cause a redraw.
  const [unstored] = useState<SetRowContext['unstored']>(() => new Map());
  const isFinished = isSessionFinished(session);
  // Only the activity type is wanted, so the view is built without sets.
  const isActivity = Boolean(toSessionExerciseView(entry.row, []).activityType);

  // The title is put together at the click and stored with the set's id, so the recorder does not
  // depend on the row afterwards.
  function film({ id, set_number }: SetRow): void {
    const set = t(`workouts.setEditor.${isActivity ? 'interval' : 'set'}.numbered`, {
      number: set_number ?? 0,
    });
    setFilming({ setId: id, title: joinFacts(t('workouts.session.video'), name, set) });
  }

  // Any running swap puts the replace button in its loading state, but the sets are disabled only
  // if the swap concerns this very entry. The recorder stands outside the fieldset and so stays
  // usable when that is disabled. During filming onRecord is null, which keeps a second set from
  // taking over the recorder.
  return (
    <section aria-label={name} className="min-w-0 flex-1 space-y-3 overflow-y-auto px-6 py-4">
      <div className="flex h-7 items-center justify-between">
        <h2 className="truncate font-semibold">{name}</h2>
        {!isFinished && !isActivity && (
          <Button variant="ghost" size="sm" loading={Boolean(swappingId)} onClick={onReplace}>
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
          write={shared.write}
          onClose={() => setFilming(null)}
        />
      )}
      <fieldset disabled={swappingId === entry.row.id} className="min-w-0">
        <SessionEntrySets
          sessionId={session.id}
          session={session}
          entry={entry}
          baseline={baseline}
          isActivity={isActivity}
          isFinished={isFinished}
          {...shared}
          unstored={unstored}
          onRecord={filming ? null : film}
        />
      </fieldset>
    </section>
  );
}
