/*
 * Opens the exercise form for a new exercise or for an existing one. Both cases take their save
 * function from useExerciseSave, which is given onSaved, and hand it to the form as onSubmit.
 * Editing takes two steps: EditExercise waits for a finished read, and EditRow then mounts the
 * form with that row.
 */
import type { ExerciseListItem, ExerciseRow } from '@shared/exercises/list-item';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, ErrorState } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import { useOpenerFocus } from '@/hooks/use-editor-focus';
import { useEntityDetail } from '@/hooks/use-entity';
import { useAuthStore } from '@/stores/auth-store';
import { useExerciseCatalogNames } from '../../hooks/use-exercise-catalog';
import { useExerciseSave } from '../../hooks/use-exercise-save';
import { exerciseFormOf } from '../../lib/exercise-form';
import { ExerciseFormModal } from './exercise-form-modal';

interface EditorProps {
  onSaved: (exerciseId: string) => void;
  onCancel: () => void;
}

export function NewExercise({ name, onSaved, onCancel }: EditorProps & { name: string }) {
  const { t } = useTranslation();
  useOpenerFocus();
  // A new exercise belongs to the company if the user has one, and only then does the form offer
  // the taxonomy.
  const isCompanyExercise = useAuthStore((auth) => Boolean(auth.companyId));
  // After a save that succeeded in part, the exercise already exists. Its id is therefore excluded
  // from the duplicate check, which would otherwise report the exercise as its own duplicate.
  const { save, partiallySavedId } = useExerciseSave({
    row: undefined,
    isCompanyExercise,
    onSaved,
  });
  return (
    <ExerciseFormModal
      title={t('workouts.library.newExerciseTitle')}
      initialData={{ name }}
      offersTaxonomy={isCompanyExercise}
      excludeId={partiallySavedId}
      partialSaveHint={partiallySavedId && t('workouts.library.partialSave')}
      onSubmit={save}
      onCancel={onCancel}
    />
  );
}

type EditProps = EditorProps & { exercise: ExerciseListItem };

/** The form opens on a fresh read of the row and keeps that, whatever happens to the row later. */
export function EditExercise(props: EditProps) {
  const { t } = useTranslation();
  useOpenerFocus();
  const { data, error, isFetching } = useEntityDetail('exercises', props.exercise.id);
  const [opened, setOpened] = useState<ExerciseRow>();
  // Setting state while rendering is allowed here because the check of opened lets it happen once.
  // Waiting for isFetching keeps cached data from being taken while a newer read is under way.
  if (!opened && data && !isFetching) setOpened(data);
  // Must come before the checks below: a later refetch or error would otherwise replace the form
  // and discard what was typed.
  if (opened) return <EditRow {...props} row={opened} />;
  // Neither data nor an error means that there is no answer yet. An answer without a row falls
  // through to the message that the exercise is gone.
  if (isFetching || (data === undefined && !error)) return <LoadingState />;
  return (
    <div className="flex flex-col items-center py-12">
      {error ? <ErrorState error={error} /> : <ErrorState message={t('workouts.library.gone')} />}
      <Button type="button" variant="secondary" onClick={props.onCancel}>
        {t('common.close')}
      </Button>
    </div>
  );
}

function EditRow({ exercise, row, onSaved, onCancel }: EditProps & { row: ExerciseRow }) {
  const { t } = useTranslation();
  // Here the exercise's own scope decides, not whether the user belongs to a company.
  const isCompanyExercise = exercise.scope === 'company';
  const { save, partiallySavedId } = useExerciseSave({
    row,
    isCompanyExercise,
    onSaved,
  });
  // The hook takes a list of ids and gives back pairs of id and name. Without a match source is
  // undefined, and the form shows no origin.
  const [source] = useExerciseCatalogNames([exercise.sourceTemplateId]);
  return (
    <ExerciseFormModal
      title={t('workouts.library.editExerciseTitle')}
      initialData={exerciseFormOf(row)}
      offersTaxonomy={isCompanyExercise}
      excludeId={row.id}
      exerciseId={row.id}
      exerciseUpdatedAt={row.updated_at ?? undefined}
      metricsSchema={row.j_metrics_schema}
      defaultPrescription={row.j_default_prescription}
      sourceTemplate={source && { id: source[0], name: source[1] }}
      partialSaveHint={partiallySavedId && t('workouts.library.partialSave')}
      onSubmit={save}
      onCancel={onCancel}
    />
  );
}
