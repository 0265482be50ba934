import { useEntityCreate, useEntityUpdate } from '@/hooks/use-entity';
import { queryKeys } from '@/lib/query/keys';

/** The duplicate candidates are cached outside the entity's key. Callers show failures themselves. */
const OPTIONS = { invalidate: [queryKeys.duplicates.exercises()], meta: { silent: true } };

export const useCreateExercise = () => useEntityCreate('exercises', OPTIONS);

export const useUpdateExercise = () => useEntityUpdate('exercises', OPTIONS);
