/*
 * Shows similar exercise names as chips, or nothing without hints. A click hands over the name
 * rather than the id, because the picker uses it as the new search text.
 */
import type { SearchHint } from '@shared/exercises/search-hints';
import { useTranslation } from 'react-i18next';
import { Chip, ChipRow } from './chip';

export interface SearchHintsProps {
  hints: readonly SearchHint[];
  onPickHint: (name: string) => void;
}

export function SearchHints({ hints, onPickHint }: SearchHintsProps) {
  const { t } = useTranslation();
  if (hints.length === 0) return null;
  return (
    <ChipRow label={t('workouts.picker.didYouMean')} className="justify-center">
      {hints.map(({ exerciseId, name }) => (
        <Chip key={exerciseId} large state={false} onClick={() => onPickHint(name)}>
          {name}
        </Chip>
      ))}
    </ChipRow>
  );
}
