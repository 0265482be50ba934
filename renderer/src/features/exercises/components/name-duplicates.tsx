/*
 * Looks for exercises that resemble the typed name and shows them in a warning. The name goes to
 * the detection hook, whose result goes on to DuplicateWarning together with the optional
 * onSelect.
 */
import type { ExerciseCandidate } from '@shared/matching/duplicates';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { DuplicateWarning } from '@/components/ui/duplicate-warning';
import { useExerciseDuplicateDetection } from '@/hooks/use-duplicate-detection';

interface NameDuplicatesProps {
  name: string;
  excludeId?: string | undefined;
  onSelect?: (exercise: ExerciseCandidate) => void;
}

/** Warns of similar exercises while a name is typed. A dismissal holds for that name only. */
export function NameDuplicates({ name, excludeId, ...choice }: NameDuplicatesProps) {
  const { t } = useTranslation();
  const result = useExerciseDuplicateDetection(name, excludeId ? { excludeId } : {});
  const [dismissedFor, setDismissedFor] = useState<string>();
  // Stays below the hooks, which React needs in the same order on every render. After "Dip" is
  // dismissed, "Dips" shows the warning again.
  if (dismissedFor === name) return null;
  return (
    <DuplicateWarning
      {...choice}
      result={result}
      entityLabel={t('workouts.exercises')}
      onDismiss={() => setDismissedFor(name)}
    />
  );
}
