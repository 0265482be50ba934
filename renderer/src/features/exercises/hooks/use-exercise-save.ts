import { parseMediaRefs } from '@shared/exercises/exercise-columns';
import type { ExerciseRow } from '@shared/exercises/list-item';
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { friendlyError } from '@/lib/friendly-error';
import { readLatestRow, writeEdit } from '@/lib/query/latest-row';
import { invalidateEntityQueries } from '@/lib/query/query-invalidation';
import { useQueryClient } from '@/lib/query/view-query';
import { type ExerciseFormData, exerciseFormOf } from '../lib/exercise-form';
import { exerciseColumnsOf } from '../lib/exercise-payload';
import { syncExerciseMediaLinks } from '../lib/media-links';
import { useCreateExercise, useUpdateExercise } from './use-exercise-writes';

interface ExerciseSave {
  /** The row being edited; none for a new exercise. */
  readonly row: ExerciseRow | undefined;
  readonly isCompanyExercise: boolean;
  readonly onSaved: (exerciseId: string) => void;
}

const uploadsOf = ({ j_media_refs }: Partial<ExerciseRow>) =>
  String(parseMediaRefs(j_media_refs).flatMap(({ mediaId }) => mediaId ?? []));

/**
 * Saves for one opening of the form: the row, then its media links. It remembers how far it got, so
 * that another attempt updates the same exercise. After its form has closed it still finishes, but
 * touches no other form.
 */
export function useExerciseSave({ row, isCompanyExercise, onSaved }: ExerciseSave) {
  const { t } = useTranslation();
  const cache = useQueryClient();
  const create = useCreateExercise();
  const update = useUpdateExercise();
  const [partiallySavedId, setPartiallySavedId] = useState<string>();
  const written = useRef(
    row && { id: row.id, columns: exerciseColumnsOf(exerciseFormOf(row), isCompanyExercise) },
  );
  const linksOwed = useRef(false);
  const isOpen = useRef(true);
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);

  async function writeRow(data: ExerciseFormData): Promise<string> {
    const columns = exerciseColumnsOf(data, isCompanyExercise);
    const before = written.current;
    const { id } = before ?? (await create.mutateAsync(columns));
    if (before)
      await writeEdit(
        'exercises',
        id,
        [columns, before.columns],
        (stored) => exerciseColumnsOf(exerciseFormOf(stored), isCompanyExercise),
        (id, updates, lost) => update.mutateAsync({ id, updates, lost }),
      );
    written.current = { id, columns };
    // Links are left alone otherwise: a rename must not delete a picture that is only linked.
    linksOwed.current ||= uploadsOf(columns) !== uploadsOf({ ...before?.columns });
    return id;
  }

  /** One at a time. It rejects after the failure has been shown. */
  async function save(data: ExerciseFormData): Promise<void> {
    let id: string | undefined;
    try {
      id = await writeRow(data);
      if (linksOwed.current) {
        // Beside a colleague's new pictures, which the row has by now.
        const stored = await readLatestRow('exercises', id);
        if (stored) await syncExerciseMediaLinks(id, exerciseFormOf(stored).mediaRefs);
        linksOwed.current = false;
        await invalidateEntityQueries(cache, 'entityMedia');
      }
      if (isOpen.current) onSaved(id);
    } catch (error) {
      const description = friendlyError(error);
      if (id && isOpen.current) setPartiallySavedId(id);
      else
        toast.error(t(row ? 'common.saveFailed' : 'workouts.library.createFailed'), {
          description,
        });
      throw new Error(description, { cause: error });
    }
  }
  return { save, partiallySavedId };
}
