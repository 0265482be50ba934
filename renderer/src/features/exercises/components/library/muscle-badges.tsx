/*
 * Shows an exercise's main muscles as badges, strongest role first, with primary ones in the
 * accent colour.
 */
import type { MuscleEngagement } from '@shared/exercises/exercise-columns';
import { ROLE_RANK } from '@shared/training/muscle-roles';
import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui';
import { compactMuscleEngagements, muscleEngagementLabel } from '../../lib/muscle-labels';

/** Primary muscles, then secondary ones. Stabilizers are left out. */
export function MuscleBadges({ engagements }: { engagements: readonly MuscleEngagement[] }) {
  const { language } = useTranslation().i18n;
  // The list is compacted before it is filtered and ranked. `filter` returns a new array, so the
  // in-place `sort` can't reorder the caller's engagements.
  const muscles = compactMuscleEngagements(engagements)
    .filter(({ role }) => role !== 'stabilizer')
    .sort((a, b) => ROLE_RANK[b.role] - ROLE_RANK[a.role]);
  // Without this, an empty wrapper would still take up a gap in the parent's flex column.
  if (muscles.length === 0) return null;
  return (
    <span className="flex flex-wrap gap-1">
      {muscles.map((entry) => (
        <Badge key={entry.muscleId} variant={entry.role === 'primary' ? 'accent' : 'default'}>
          {muscleEngagementLabel(entry, language)}
        </Badge>
      ))}
    </span>
  );
}
