/*
 * Renders one exercise as a toggle button with its picture, name, category and a line of facts.
 * Focus or a click marks the row through onClick; a double click, or Enter on a marked row, goes
 * to onDoubleClick. The row keeps no state of its own, so whether it is marked is decided by its
 * parent.
 */
import type { ExerciseListItem } from '@shared/exercises/list-item';
import { exerciseDisplayName } from '@shared/exercises/localized-texts';
import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui';
import type { RowKeyProps } from '@/hooks/use-row-keys';
import { categoryLabel } from '../../lib/category-label';
import { compactMuscleEngagements, muscleEngagementLabel } from '../../lib/muscle-labels';
import { type LinkedPictures, MediaThumbnail } from '../media/media-thumbnail';

interface ExerciseRowProps extends LinkedPictures {
  exercise: ExerciseListItem;
  isSelected: boolean;
  keys: RowKeyProps;
  onClick: () => void;
  onDoubleClick: () => void;
}

export function ExerciseRow({
  exercise,
  isSelected,
  keys,
  onClick,
  onDoubleClick,
  ...pictures
}: ExerciseRowProps) {
  const { t, i18n } = useTranslation();
  const name = exerciseDisplayName(exercise, i18n.language);
  // The first category alone gets a badge; an exercise without categories gets none.
  const [category] = exercise.categories;
  const muscles = compactMuscleEngagements(exercise.muscleEngagements)
    .filter(({ role }) => role === 'primary')
    .map((entry) => muscleEngagementLabel(entry, i18n.language));
  // Empty lists are dropped so that no stray dot appears: the muscle "Chest", no brand and the
  // equipment "Barbell" and "Bench" give "Chest · Barbell, Bench".
  const facts = [muscles, exercise.brandNames, exercise.equipmentNames]
    .map((names) => names.join(', '))
    .filter(Boolean);
  // The keys props are spread first, so an attribute or handler named below wins over one of the
  // same name in them.
  return (
    <button
      {...keys}
      type="button"
      aria-pressed={isSelected}
      onFocus={onClick}
      onClick={onClick}
      onDoubleClick={onDoubleClick}
      // The focus has marked the row; Enter is the keyboard's double click.
      onKeyDown={(event) => {
        // On a row that isn't marked, Enter keeps its native effect on a button, a click, which
        // marks the row.
        if (event.key !== 'Enter' || !isSelected) return;
        // Otherwise it also presses the button that the closing picker gives the focus back to.
        event.preventDefault();
        onDoubleClick();
      }}
      className="flex w-full items-center gap-3 rounded-control px-2 py-1 text-left -outline-offset-2 hover:bg-surface-3 aria-pressed:bg-accent-surface"
    >
      <MediaThumbnail exercise={exercise} {...pictures} />
      <span className="min-w-0">
        <span title={name} className="wrap-anywhere block font-medium">
          {name}
        </span>
        <span className="flex items-center gap-2 text-2xs text-foreground-muted">
          {category && <Badge variant="secondary">{categoryLabel(t, category)}</Badge>}
          {facts.join(' · ')}
        </span>
      </span>
    </button>
  );
}
