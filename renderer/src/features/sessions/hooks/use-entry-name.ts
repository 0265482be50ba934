/*
 * Returns a function that names an entry by the performed name from its snapshot, else by the
 * catalogue's name, else by a translated fallback.
 */
import { performedName } from '@shared/training/session-views';
import { useTranslation } from 'react-i18next';
import { useExerciseCatalogNames } from '@/features/exercises/hooks/use-exercise-catalog';
import type { SessionEntry } from '../lib/session-writes';

/** Names a session's exercises and activities. */
export function useEntryName(entries: readonly SessionEntry[]): (entry: SessionEntry) => string {
  const { t, i18n } = useTranslation();
  // An entry without an exercise id adds nothing here, as flatMap drops the empty array.
  const names = useExerciseCatalogNames(entries.flatMap(({ row }) => row.exercise_id ?? []));
  return ({ row }) =>
    performedName(row.exercise_snapshot, i18n.language) ||
    names.get(row.exercise_id ?? '') ||
    t('common.unknownExercise');
}
