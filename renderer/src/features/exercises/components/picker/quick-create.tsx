/*
 * Creates an exercise from a row that opens into a small form. Opening copies the sought text into
 * the name state, and later changes of that text no longer reach the open form. Submitting stores
 * the trimmed name and reports the new row through onSelect; choosing a listed duplicate reports
 * that exercise and creates nothing.
 */
import { type FormEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { AddRowButton, Button, Input } from '@/components/ui';
import { useAction } from '@/hooks/use-action';
import { friendlyError } from '@/lib/friendly-error';
import { useCreateExercise } from '../../hooks/use-exercise-writes';
import { MAX_NAME_LENGTH } from '../../lib/exercise-form';
import type { ExercisePickerResult } from '../../lib/picker-result';
import { NameDuplicates } from '../name-duplicates';

interface QuickCreateProps {
  /** The name to begin with. */
  sought: string;
  onSelect: (pick: ExercisePickerResult) => void;
}

/** Creates an exercise by its name alone, or takes a similar one that exists. */
export function QuickCreate({ sought, onSelect }: QuickCreateProps) {
  const { t } = useTranslation();
  /** Null while the row is closed. */
  const [name, setName] = useState<string | null>(null);
  const create = useCreateExercise();
  const { run } = useAction(() => {});
  // The check is for null, as an empty string means an open form whose field has been cleared.
  if (name === null)
    return (
      <AddRowButton onClick={() => setName(sought)}>
        {t('workouts.picker.customExercise')}
      </AddRowButton>
    );

  const exerciseName = name.trim();
  const submit = (event: FormEvent) => {
    // Keeps the browser from sending the form itself and loading the page anew.
    event.preventDefault();
    // A name of blanks only is trimmed to nothing and ends here.
    if (exerciseName === '') return;
    // A second submit while the first is under way must not create a second exercise; a test holds
    // this.
    void run(async () => {
      // The pick waits for the stored row, which supplies id and owner. If creating fails,
      // onSelect isn't called and the form stays open with the name in it.
      const { id, user_id } = await create.mutateAsync({ name: exerciseName });
      onSelect({ exerciseId: id, exerciseName, isCustom: true, ownerUserId: user_id ?? null });
    });
  };
  return (
    <form onSubmit={submit} className="flex flex-col gap-2">
      <NameDuplicates
        name={name}
        onSelect={(match) =>
          onSelect({
            exerciseId: match.id,
            exerciseName: match.name,
            isCustom: false,
            ownerUserId: null,
          })
        }
      />
      <div className="flex gap-2">
        <Input
          autoFocus
          value={name}
          maxLength={MAX_NAME_LENGTH}
          aria-label={t('workouts.picker.customNamePlaceholder')}
          placeholder={t('workouts.picker.customNamePlaceholder')}
          onChange={(event) => setName(event.target.value)}
        />
        <Button
          type="submit"
          variant="secondary"
          loading={create.isPending}
          disabled={exerciseName === ''}
        >
          {t('workouts.picker.create')}
        </Button>
      </div>
      {create.error && (
        <p role="alert" className="text-2xs text-danger-ink">
          {friendlyError(create.error)}
        </p>
      )}
    </form>
  );
}
