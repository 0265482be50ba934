import type { ExerciseListItem } from '@shared/exercises/list-item';
import type { MediaCategory } from '@shared/media/media-category';
import { useAuthStore } from '@/stores/auth-store';

/** Others' private exercises may be a client's, and the catalogue's nobody here has written. */
export function useExerciseAuthor({
  scope,
  ownerUserId,
}: Pick<ExerciseListItem, 'scope' | 'ownerUserId'>) {
  const viewerId = useAuthStore((auth) => auth.userId);
  const isOurs = scope === 'company' || (scope === 'private' && ownerUserId === viewerId);
  const mediaCategory: MediaCategory = isOurs ? 'team' : 'exercise';
  return { isOurs, mediaCategory };
}
