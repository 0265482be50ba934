/*
 * Decides from an exercise's scope and owner whether it belongs to the signed-in user or their
 * company, and picks the media category to match: 'team' for those two sources, 'exercise' for any
 * other.
 */
import { exerciseSourceOf } from '@shared/exercises/filter';
import type { ExerciseListItem } from '@shared/exercises/list-item';
import type { MediaCategory } from '@shared/media/media-category';
import { useAuthStore } from '@/stores/auth-store';

export type AuthoredExercise = Pick<ExerciseListItem, 'scope' | 'ownerUserId' | 'companyId'>;

/** Others' private exercises may be a client's, and the catalogue's nobody here has written. */
export function useExerciseAuthor(exercise: AuthoredExercise) {
  const { userId, companyId } = useAuthStore();
  const source = exerciseSourceOf(exercise, userId ?? null, companyId ?? null);
  const isOurs = source === 'own' || source === 'company';
  const mediaCategory: MediaCategory = isOurs ? 'team' : 'exercise';
  return { isOurs, mediaCategory };
}
