import { useState } from 'react';
import { type CatalogPageResult, useExerciseDetails } from './use-exercise-catalog';

/** The exercise that is open beside its list. It stays as it is when a filter takes its card away. */
export function useSelectedExercise(
  { exercises, media }: Pick<CatalogPageResult, 'exercises' | 'media'>,
  id: string | undefined,
) {
  const details = useExerciseDetails([id]);
  const listed = exercises.find((exercise) => exercise.id === id);
  // Linked pictures come with the list alone.
  const [linked, setLinked] = useState<{ of?: string; mediaId?: string | undefined }>({});
  const mediaId = media[id ?? ''];
  if (listed && (linked.of !== listed.id || linked.mediaId !== mediaId))
    setLinked({ of: listed.id, mediaId });
  return {
    selected: listed ?? details.exercises[0],
    linkedMediaId: linked.of === id ? linked.mediaId : undefined,
  };
}
