/*
 * Draws one exercise of the library as a button with its picture, name, scope, a line of facts, a
 * short description and its muscles. Texts are chosen for the current language, and a click
 * reports the exercise's id to the parent. The selection is held by the parent too, and arrives as
 * a flag that styles the card through `aria-pressed`.
 */
import type { ExerciseListItem } from '@shared/exercises/list-item';
import { exerciseDisplayName } from '@shared/exercises/localized-texts';
import { movementPatternLabel } from '@shared/exercises/movement-patterns';
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { categoryLabel } from '../../lib/category-label';
import { type LinkedPictures, MediaThumbnail } from '../media/media-thumbnail';
import { MuscleBadges } from './muscle-badges';
import { ScopeBadge } from './scope-badge';

/**
 * The linked pictures are inherited props and are handed on to the thumbnail unread.
 */
interface ExerciseCardProps extends LinkedPictures {
  exercise: ExerciseListItem;
  isSelected: boolean;
  onClick: (exerciseId: string) => void;
}

/**
 * `memo` skips a card whose props are all identical, so selecting another exercise need not redraw
 * the whole list. This works only while the parent passes the same `onClick` function; hence it
 * takes the id instead of being a new closure per card.
 */
export const ExerciseCard = memo(function ExerciseCard({
  exercise,
  isSelected,
  onClick,
  ...pictures
}: ExerciseCardProps) {
  const { t, i18n } = useTranslation();
  const name = exerciseDisplayName(exercise, i18n.language);
  // Takes the first category alone, which is undefined for an empty list.
  const {
    categories: [category],
    movementPattern,
  } = exercise;
  // Missing facts stay in the array as falsy values and are filtered out before joining. With a
  // category only, the line is that one label without a dot.
  const facts = [
    category && categoryLabel(t, category),
    movementPattern && movementPatternLabel(movementPattern, i18n.language),
    // A machine's variant has the plain exercise's name.
    exercise.isVariant && exercise.displaySubtitle,
  ];
  return (
    <button
      type="button"
      data-exercise={exercise.id}
      aria-pressed={isSelected}
      onClick={() => onClick(exercise.id)}
      className="flex flex-col justify-between gap-3 rounded-card border border-hairline p-3 text-left -outline-offset-2 [contain-intrinsic-height:auto_140px] [content-visibility:auto] hover:border-edge aria-pressed:border-edge aria-pressed:bg-surface-2"
    >
      <span className="flex gap-3">
        <MediaThumbnail exercise={exercise} {...pictures} />
        <span className="flex min-w-0 flex-col gap-0.5 text-2xs">
          <span className="flex items-start gap-2">
            <span title={name} className="wrap-anywhere font-semibold text-xs">
              {name}
            </span>
            <ScopeBadge scope={exercise.scope} />
          </span>
          <span className="text-foreground-subtle">{facts.filter(Boolean).join(' · ')}</span>
          <span className="line-clamp-2 text-foreground-muted">
            {exercise.displayDescription ?? exercise.description}
          </span>
        </span>
      </span>
      <MuscleBadges engagements={exercise.muscleEngagements} />
    </button>
  );
});
