/*
 * Names the scope of a non-global exercise in a badge: private gets the warning colour, other
 * scopes the info colour, and the scope value completes the translation key.
 */
import type { ExerciseListItem } from '@shared/exercises/list-item';
import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui';

/** Catalogue exercises are the common case and stay unmarked. */
export function ScopeBadge({ scope }: Pick<ExerciseListItem, 'scope'>) {
  const { t } = useTranslation();
  if (scope === 'global') return null;
  return (
    <Badge variant={scope === 'private' ? 'warning' : 'info'}>
      {t(`workouts.library.scope.${scope}`)}
    </Badge>
  );
}
