/*
 * Draws one day: its header and notes, its entries in a sortable list and, unless the editor is
 * read-only, the buttons that add more. The entries' ids form a list that stays the same object
 * until an entry comes, goes or moves, and both sorting and the lookup of progressions work from
 * it. The id of the entry added last is kept here, so that its row can be told that it is new.
 */
import { parsePrescription } from '@shared/training/prescription';
import type { TemplateDayData } from '@shared/training/template-data';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { SortableList } from '@/components/ui/sortable-list';
import { useProgressedExerciseIds } from '../../hooks/use-progression';
import { moveBetweenCells } from '../../lib/cell-navigation';
import { AddEntryButtons } from './add-entry-buttons';
import { DayHeader } from './day-header';
import { useEditorScope } from './editor-scope';
import { SortableEntry } from './sortable-entry';

export function DayEditor({ day, isNew }: { day: TemplateDayData; isNew: boolean }) {
  const { t } = useTranslation();
  const { operations, readOnly, plan } = useEditorScope();
  const [addedId, setAddedId] = useState<string | null>(null);
  // A new list at every keystroke would have all entries drawn again.
  const order = day.exercises.map(({ id }) => id).join('\n');
  // The joined string compares by value, so edits inside an entry leave the memo alone. Splitting
  // the string of a day without entries gives one blank id, which the filter takes out; otherwise
  // the hint for an empty day would never show.
  const ids = useMemo(() => order.split('\n').filter(Boolean), [order]);
  const progressed = useProgressedExerciseIds(plan ? ids : []);
  // Only the superset's id is wanted, so the sets are left out of the parsing.
  const supersets = day.exercises.map(
    (entry) => parsePrescription({ ...entry.prescription, sets: [] }).supersetId,
  );

  // The list of ids has the order of the day's entries, so a position in one holds for the other.
  const move = (movedId: string, targetId: string) =>
    operations.reorderDayExercises(day.id, ids.indexOf(movedId), ids.indexOf(targetId));

  return (
    <>
      <DayHeader day={day} isNew={isNew} />
      {day.notes && <p className="whitespace-pre-line pt-3 text-foreground-muted">{day.notes}</p>}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only handles the keys of its cells */}
      <div onKeyDown={moveBetweenCells}>
        <SortableList ids={ids} disabled={readOnly} onMove={move}>
          {day.exercises.map((entry, index) => (
            <SortableEntry
              key={entry.id}
              dayId={day.id}
              entry={entry}
              isNew={entry.id === addedId}
              hasProgressed={progressed.has(entry.id)}
              superset={supersets[index]}
              joinsPrevious={supersets[index] === supersets[index - 1]}
              joinsNext={supersets[index] === supersets[index + 1]}
            />
          ))}
        </SortableList>
      </div>
      {ids.length === 0 && (
        <p className="py-8 text-center text-foreground-muted">{t('workouts.editor.noEntries')}</p>
      )}
      {!readOnly && <AddEntryButtons dayId={day.id} onAdded={setAddedId} />}
    </>
  );
}
