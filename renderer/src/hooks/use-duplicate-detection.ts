import { asRecord } from '@shared/core/guards';
import type { IpcResponse } from '@shared/core/ipc-response';
import type {
  DuplicateCheckResult,
  ExerciseCandidate,
  ProfileCandidate,
} from '@shared/matching/duplicates';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { ipc } from '@/lib/ipc';
import { type QueryKey, queryKeys } from '@/lib/query/keys';
import { useAuthStore } from '@/stores/auth-store';
import { useDebouncedValue } from './use-debounced-value';
import { useIpcQuery } from './use-ipc-query';

export { levenshteinDistance, similarity } from '@shared/matching/similarity';
export type { DuplicateCheckResult };

const TYPING_PAUSE_MS = 300;
const SHORTEST_NAME = 2;
const SHORTEST_ADDRESS = 3;

const NO_DUPLICATES: DuplicateCheckResult<never> = { hasPotentialDuplicates: false, matches: [] };

/** Who looks something up, and for which exercise. */
const occasionOf = (key: QueryKey | undefined): string => {
  const { actorId, companyId, excludeId } = asRecord(key?.at(-1));
  return JSON.stringify([actorId, companyId, excludeId]);
};

/**
 * Warning is a favour: when a look-up fails there is nothing to say. While one runs, the matches
 * of the text before stay, if found on the same occasion, so that a warning doesn't flicker.
 */
function useDuplicates<Entity>(
  key: QueryKey,
  lookUp: () => Promise<IpcResponse<DuplicateCheckResult<Entity>>>,
  enabled: boolean,
): DuplicateCheckResult<Entity> {
  const { data } = useIpcQuery(key, lookUp, {
    enabled,
    meta: { background: true },
    placeholderData: (former, query) =>
      occasionOf(query?.queryKey) === occasionOf(key) ? former : undefined,
  });
  return (enabled && data) || NO_DUPLICATES;
}

/**
 * Exercises whose name is much like the typed one. Code that writes an exercise invalidates
 * `queryKeys.duplicates.exercises()`.
 */
export function useExerciseDuplicateDetection(
  name: string,
  { excludeId }: { /** The exercise being edited. */ excludeId?: string } = {},
): DuplicateCheckResult<ExerciseCandidate> {
  const { userId, companyId } = useAuthStore();
  const { language } = useTranslation().i18n;
  const queryName = useDebouncedValue(name, TYPING_PAUSE_MS);

  const request = {
    actorId: userId,
    companyId,
    language,
    queryName,
    ...(excludeId && { excludeId }),
  };
  return useDuplicates(
    queryKeys.duplicates.exerciseCandidates(request),
    () => ipc.exerciseCatalog.duplicates(request),
    Boolean(userId && companyId) && queryName.trim().length >= SHORTEST_NAME,
  );
}

/**
 * People of the company whose address or name is much like the typed one. Code that creates a
 * client invalidates `queryKeys.duplicates.profiles()`.
 */
export function useClientDuplicateDetection(
  name: string,
  email: string,
  { enabled = true }: { enabled?: boolean } = {},
): DuplicateCheckResult<ProfileCandidate> {
  const { userId, companyId } = useAuthStore();
  // One value, so that both settle in one look-up.
  const typed = useMemo(() => ({ name, email }), [name, email]);
  const person = useDebouncedValue(typed, TYPING_PAUSE_MS);

  const request = { actorId: userId, companyId, ...person };
  const isTelling =
    person.name.trim().length >= SHORTEST_NAME || person.email.trim().length >= SHORTEST_ADDRESS;
  return useDuplicates(
    queryKeys.duplicates.profileCandidates(request),
    () => ipc.clients.duplicates(request),
    enabled && Boolean(userId && companyId) && isTelling,
  );
}
