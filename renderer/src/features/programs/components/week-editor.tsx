/*
 * Shows the sessions of one week as cards, with a dialog that adds an entry to one of them. It
 * holds no copy of the week: a change builds a new list of sessions and hands it up through
 * onChange, and the new list comes back as a prop. The only state is the id of the session whose
 * dialog is open.
 */
import type { StudioPreviewWeek } from '@shared/programs/studio-preview';
import type {
  StudioBlock,
  StudioEntry,
  StudioSession,
  StudioWeek,
} from '@shared/programs/studio-source';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { AddRowButton, Dialog } from '@/components/ui';
import { STUDIO_DAYS } from '../lib/studio-days';
import { newStudioSession, onItsLine } from '../lib/studio-structure';
import { EntryPicker } from './entry-picker';
import { ListActions } from './list-actions';
import { SessionCard } from './session-card';

interface WeekEditorProps {
  blocks: readonly StudioBlock[];
  week: StudioWeek;
  /** The values of the week that is shown. */
  computed: StudioPreviewWeek | undefined;
  companyContext: boolean;
  onChange: (sessions: StudioSession[]) => void;
  onDuplicate: (session: StudioSession) => void;
  onOpenEntry: (sessionId: string, entry: StudioEntry) => void;
}

export function WeekEditor({
  blocks,
  week,
  computed,
  companyContext,
  onChange,
  onDuplicate,
  onOpenEntry,
}: WeekEditorProps) {
  const { t } = useTranslation();
  const { sessions } = week;
  // An id and not the session itself, so the dialog works on the session as it is now. Once that
  // session is gone, addingTo is undefined and the dialog goes with it.
  const [addingId, setAddingId] = useState<string>();
  const addingTo = sessions.find(({ id }) => id === addingId);
  const values = new Map(
    computed?.sessions.flatMap(({ entries }) => entries.map((entry) => [entry.id, entry])),
  );
  const change = (id: string, part: Partial<StudioSession>) =>
    onChange(sessions.map((each) => (each.id === id ? { ...each, ...part } : each)));
  // The first day without a session: with sessions on days 0 and 2 it is 1. When each day is taken
  // it is -1, which the add button turns into day 0.
  const freeDay = STUDIO_DAYS.findIndex((_, day) =>
    sessions.every((session) => session.day !== day),
  );

  // The cards are sorted by day on a copy, while ListActions gets the stored list and the index in
  // it, since moving and removing work on the stored order.
  return (
    <div className="grid grid-cols-[repeat(auto-fill,minmax(300px,1fr))] items-start gap-3">
      {sessions
        .toSorted((a, b) => a.day - b.day)
        .map((session) => (
          <SessionCard
            key={session.id}
            session={session}
            computed={values}
            onChange={(part) => change(session.id, part)}
            onAddEntry={() => setAddingId(session.id)}
            onOpenEntry={(entry) => onOpenEntry(session.id, entry)}
          >
            <ListActions
              kind="session"
              list={sessions}
              index={sessions.indexOf(session)}
              onDuplicate={onDuplicate}
              onChange={onChange}
            />
          </SessionCard>
        ))}
      <AddRowButton onClick={() => onChange([...sessions, newStudioSession(Math.max(0, freeDay))])}>
        {t('programStudio.addSession')}
      </AddRowButton>
      {addingTo && (
        <Dialog open title={t('programStudio.addEntry')} onClose={() => setAddingId(undefined)}>
          <EntryPicker
            companyContext={companyContext}
            onAdd={(picked) => {
              // The same entry object is stored and then opened, so that the parent can find it
              // again by its id once the new source arrives.
              const entry = onItsLine(picked, blocks, [week]);
              change(addingTo.id, { entries: [...addingTo.entries, entry] });
              setAddingId(undefined);
              onOpenEntry(addingTo.id, entry);
            }}
          />
        </Dialog>
      )}
    </div>
  );
}
