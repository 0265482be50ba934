/*
 * Shows the chosen exercise beside the list, or below it in a narrow window: media, name, facts,
 * muscles and the longer texts. Editing and closing are left to the parent through callbacks,
 * while the thumbnail dialog is opened and closed here. Which buttons appear depends on two
 * separate checks, one for authorship and one for the right to set a thumbnail. The linked picture
 * is shown only when the exercise has no media of its own.
 */
import { exerciseDisplayName } from '@shared/exercises/localized-texts';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useOpenerFocus } from '@/hooks/use-editor-focus';
import { useExerciseAuthor } from '../../hooks/use-exercise-author';
import { useCatalogCapabilities } from '../../hooks/use-exercise-catalog';
import { normalizeDifficulty } from '../../lib/exercise-form';
import { canSetExerciseThumbnail } from '../../lib/thumbnails';
import { CachedExerciseImage, ExerciseMedium } from '../media/exercise-medium';
import {
  ExerciseThumbnailDialog,
  type ExerciseThumbnailDialogProps,
} from '../media/exercise-thumbnail-dialog';
import { MuscleBadges } from './muscle-badges';

/**
 * Builds on the dialog's props, because the exercise and its linked picture are passed through to
 * it. `onClose` closes this panel; the dialog gets a different one.
 */
interface ExerciseDetailProps extends ExerciseThumbnailDialogProps {
  onEdit: () => void;
}

export function ExerciseDetail({ exercise, linkedMediaId, onEdit, onClose }: ExerciseDetailProps) {
  const { t, i18n } = useTranslation();
  // `isOurs` decides on the edit button. The media category goes to each picture or video shown,
  // including the linked one.
  const { isOurs, mediaCategory } = useExerciseAuthor(exercise);
  const capabilities = useCatalogCapabilities();
  // The dialog is mounted only while this is true, so its local state starts afresh at each
  // opening.
  const [isSettingThumbnail, setIsSettingThumbnail] = useState(false);
  useOpenerFocus();

  const name = exerciseDisplayName(exercise, i18n.language);
  // The stored difficulty is normalized first, since the result becomes part of a translation key.
  // An empty result leaves the fact out.
  const difficulty = normalizeDifficulty(exercise.difficulty);
  // Scope comes first, then difficulty, brands and equipment. Falsy entries are removed before
  // joining, so a missing difficulty leaves no double dot, and empty name lists add nothing.
  const facts = [
    t(`workouts.library.scope.${exercise.scope}`),
    difficulty && t(`workouts.exerciseForm.difficultyLevel.${difficulty}`),
    ...exercise.brandNames,
    ...exercise.equipmentNames,
  ];
  // The first item of each pair is both the React key and the last part of the heading's
  // translation key, and `as const` keeps it a literal for that. The display text wins unless it
  // is null or undefined; an empty one counts as present and hides its section. No tags join to an
  // empty string, so that section disappears as well.
  const texts = [
    ['description', exercise.displayDescription ?? exercise.description],
    ['instructions', exercise.displayInstructions ?? exercise.instructions],
    ['tags', exercise.tags.join(', ')],
  ] as const;
  return (
    <aside
      aria-label={name}
      className="flex shrink-0 flex-col gap-3 overflow-y-auto border-hairline px-6 pb-4 *:shrink-0 max-[1000px]:max-h-1/2 max-[1000px]:border-t max-[1000px]:pt-3 min-[1000px]:w-85 min-[1000px]:border-l"
    >
      {exercise.mediaRefs.length === 0 && linkedMediaId && (
        <CachedExerciseImage url={linkedMediaId} category={mediaCategory} alt={name} />
      )}
      {exercise.mediaRefs.map((medium) => (
        <ExerciseMedium
          key={medium.url}
          medium={medium}
          category={mediaCategory}
          alt={medium.label ?? name}
        />
      ))}
      <header className="flex items-start justify-between gap-2">
        <div className="min-w-0">
          <h2 className="wrap-anywhere font-semibold text-base">{name}</h2>
          <p className="text-2xs text-foreground-muted">{facts.filter(Boolean).join(' · ')}</p>
        </div>
        <GlyphButton icon="close" label={t('common.close')} onClick={onClose} />
      </header>
      <MuscleBadges engagements={exercise.muscleEngagements} />
      {texts.map(
        ([field, text]) =>
          text && (
            <section key={field}>
              <h3 className="font-medium">{t(`workouts.exerciseForm.${field}`)}</h3>
              <p className="wrap-anywhere whitespace-pre-line text-foreground-muted">{text}</p>
            </section>
          ),
      )}
      <div className="flex flex-wrap gap-2">
        {isOurs && (
          <Button type="button" variant="secondary" onClick={onEdit}>
            <UIcon name="edit" size={14} />
            {t('common.edit')}
          </Button>
        )}
        {canSetExerciseThumbnail(exercise, capabilities) && (
          <Button type="button" variant="secondary" onClick={() => setIsSettingThumbnail(true)}>
            <UIcon name="image" size={14} />
            {t('workouts.library.thumbnail.title')}
          </Button>
        )}
      </div>
      {isSettingThumbnail && (
        <ExerciseThumbnailDialog
          exercise={exercise}
          linkedMediaId={linkedMediaId}
          onClose={() => setIsSettingThumbnail(false)}
        />
      )}
    </aside>
  );
}
