/*
 * Renders a titled group of exercise rows and passes their clicks on with the whole exercise. It
 * keeps no state: the marked id, the key props and the pictures come from outside and are looked
 * up by exercise id, so the picker can spread one set of props over all its sections.
 */
import type { ExerciseListItem } from '@shared/exercises/list-item';
import type { RowKeyProps } from '@/hooks/use-row-keys';
import type { LinkedPictures } from '../media/media-thumbnail';
import { ExerciseRow } from './exercise-row';

interface PickerHeadSectionProps {
  title: string;
  rows: readonly ExerciseListItem[];
  selectedId: string | undefined;
  keysOf: (exerciseId: string) => RowKeyProps;
  onClick: (exercise: ExerciseListItem) => void;
  onDoubleClick: (exercise: ExerciseListItem) => void;
  picturesOf: (exerciseId: string) => LinkedPictures;
}

/** Rows under a heading; without rows, nothing. */
export function PickerHeadSection({
  title,
  rows,
  selectedId,
  keysOf,
  onClick,
  onDoubleClick,
  picturesOf,
}: PickerHeadSectionProps) {
  if (rows.length === 0) return null;
  // Rows are compared by id, so an exercise listed in two sections is shown as marked in both.
  return (
    <section aria-label={title} className="mb-3">
      <h3 className="px-2 py-1 font-medium text-2xs text-foreground-subtle">{title}</h3>
      {rows.map((exercise) => (
        <ExerciseRow
          key={exercise.id}
          exercise={exercise}
          isSelected={exercise.id === selectedId}
          keys={keysOf(exercise.id)}
          onClick={() => onClick(exercise)}
          onDoubleClick={() => onDoubleClick(exercise)}
          {...picturesOf(exercise.id)}
        />
      ))}
    </section>
  );
}
