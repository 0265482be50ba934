/*
 * Offers two ways to add an entry to a day, as an exercise or as an activity, and shows the picker
 * that belongs to each. One state says which picker is open, so the two can't be open together. A
 * choice closes the picker, adds the entry with a default prescription through the scope's
 * operations and passes the new entry's id to onAdded. An exercise has to get through the
 * promotion gate first.
 */
import { defaultActivityPrescription } from '@shared/training/activity-entry';
import { serializePrescription } from '@shared/training/prescription';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { AddRowButton } from '@/components/ui';
import { ExercisePickerModal } from '@/features/exercises/components/picker/exercise-picker-modal';
import { usePromotionGate } from '@/features/exercises/hooks/use-promotion-gate';
import { defaultPrescription } from '../../lib/plan-rows';
import { ActivityPickerDialog } from './activity-picker-dialog';
import { useEditorScope } from './editor-scope';

export function AddEntryButtons({
  dayId,
  onAdded,
}: {
  dayId: string;
  onAdded: (entryId: string) => void;
}) {
  const { t } = useTranslation();
  const { operations, plan } = useEditorScope();
  const gate = usePromotionGate({ viaTemplate: !plan });
  const [picker, setPicker] = useState<'exercise' | 'activity' | null>(null);
  const close = () => setPicker(null);

  async function addExercise(exerciseId: string): Promise<void> {
    close();
    // The picker is already closed at this wait, since the gate has a dialog of its own, drawn
    // below. An exercise that isn't admitted leaves the day as it was.
    if (!(await gate.admit([exerciseId]))) return;
    onAdded(
      operations.addExercise(dayId, exerciseId, serializePrescription(defaultPrescription())),
    );
  }

  // Serves both pickers, because the exercise picker can return an activity too.
  function addActivity(activityType: string): void {
    close();
    onAdded(
      operations.addActivity(
        dayId,
        activityType,
        serializePrescription(defaultActivityPrescription()),
      ),
    );
  }

  return (
    <div className="mt-3 flex gap-2">
      <AddRowButton size="md" onClick={() => setPicker('exercise')}>
        {t('workouts.editor.addExercise')}
      </AddRowButton>
      <AddRowButton size="md" onClick={() => setPicker('activity')}>
        {t('workouts.editor.addActivity')}
      </AddRowButton>
      {picker === 'exercise' && (
        <ExercisePickerModal
          clientUserId={plan?.clientId ?? undefined}
          onSelect={({ exerciseId }) => addExercise(exerciseId)}
          onSelectActivity={addActivity}
          onCancel={close}
        />
      )}
      {picker === 'activity' && <ActivityPickerDialog onSelect={addActivity} onCancel={close} />}
      {gate.dialog}
    </div>
  );
}
