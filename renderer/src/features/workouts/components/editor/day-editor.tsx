import {
  closestCenter,
  DndContext,
  type DragEndEvent,
  KeyboardSensor,
  PointerSensor,
  useSensor,
  useSensors,
} from '@dnd-kit/core';
import {
  SortableContext,
  sortableKeyboardCoordinates,
  verticalListSortingStrategy,
} from '@dnd-kit/sortable';
import { parsePrescription } from '@shared/training/prescription';
import type { TemplateDayData } from '@shared/training/template-data';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useProgressedExerciseIds } from '../../hooks/use-progression';
import { AddEntryButtons } from './add-entry-buttons';
import { DayHeader } from './day-header';
import { useEditorScope } from './editor-scope';
import { SortableEntry } from './sortable-entry';

const POINTER = { activationConstraint: { distance: 4 } };
const KEYBOARD = { coordinateGetter: sortableKeyboardCoordinates };

export function DayEditor({ day, isNew }: { day: TemplateDayData; isNew: boolean }) {
  const { t } = useTranslation();
  const { operations, readOnly, plan } = useEditorScope();
  const sensors = useSensors(
    useSensor(PointerSensor, POINTER),
    useSensor(KeyboardSensor, KEYBOARD),
  );
  const [addedId, setAddedId] = useState<string | null>(null);
  // A new list at every keystroke would have all entries drawn again.
  const order = day.exercises.map(({ id }) => id).join('\n');
  const ids = useMemo(() => order.split('\n').filter(Boolean), [order]);
  const progressed = useProgressedExerciseIds(plan ? ids : []);
  const supersets = day.exercises.map(
    (entry) => parsePrescription({ ...entry.prescription, sets: [] }).supersetId,
  );

  function move({ active, over }: DragEndEvent): void {
    if (!over || over.id === active.id) return;
    operations.reorderDayExercises(
      day.id,
      ids.indexOf(String(active.id)),
      ids.indexOf(String(over.id)),
    );
  }

  return (
    <>
      <DayHeader day={day} isNew={isNew} />
      {day.notes && <p className="whitespace-pre-line pt-3 text-foreground-muted">{day.notes}</p>}
      <DndContext sensors={sensors} collisionDetection={closestCenter} onDragEnd={move}>
        <SortableContext items={ids} strategy={verticalListSortingStrategy} disabled={readOnly}>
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
        </SortableContext>
      </DndContext>
      {ids.length === 0 && (
        <p className="py-8 text-center text-foreground-muted">{t('workouts.editor.noEntries')}</p>
      )}
      {!readOnly && <AddEntryButtons dayId={day.id} onAdded={setAddedId} />}
    </>
  );
}
