/*
 * Chooses the small picture for an exercise row. The exercise's own source is tried first, and the
 * equipment's picture is requested only when that has ended without a result and the first medium
 * is absent or an image. Whichever is shown brings its own error handler, so a broken picture is
 * reported to the hook that supplied it. With no picture at all, an icon fills the square.
 */
import type { MediaRef } from '@shared/exercises/exercise-columns';
import type { ExerciseListItem } from '@shared/exercises/list-item';
import { ProgressiveImage } from '@/components/media/progressive-image';
import { Spinner, UIcon } from '@/components/ui';
import { useCachedImage } from '@/hooks/use-cached-image';
import { type AuthoredExercise, useExerciseAuthor } from '../../hooks/use-exercise-author';
import { mediaThumbnail } from '../../lib/thumbnails';

export interface LinkedPictures {
  /** The id of the exercise's first linked medium. */
  entityMediaUrl?: string | undefined;
  equipmentImageUrl?: string | undefined;
}

/**
 * The linked id counts only when the exercise lists no media. For anything but an image, a stored
 * thumbnail comes before the one derived from the medium.
 */
function sourceOf(first: MediaRef | undefined, linked: string | undefined) {
  if (!first) return linked;
  if (first.type === 'image') return first.mediaId ?? first.url;
  return first.thumbnailUrl ?? mediaThumbnail(first).src;
}

/** The 56 px picture of a list row. It never holds a player, and never shows a broken image. */
export function MediaThumbnail({
  exercise,
  entityMediaUrl,
  equipmentImageUrl,
}: LinkedPictures & { exercise: AuthoredExercise & Pick<ExerciseListItem, 'mediaRefs'> }) {
  const [first] = exercise.mediaRefs;
  const { mediaCategory } = useExerciseAuthor(exercise);
  // Everything but an image counts as video here, external links included, and gets the play mark.
  const isVideo = first !== undefined && first.type !== 'image';
  const own = useCachedImage(sourceOf(first, entityMediaUrl), mediaCategory);
  // Hooks can't be called conditionally, so the second one is always called and gets undefined
  // while the equipment's picture isn't wanted.
  const skip = isVideo || own.isLoading || own.src !== undefined;
  const equipment = useCachedImage(skip ? undefined : equipmentImageUrl, 'exercise');
  const shown = own.src ? own : equipment;
  // The spinner appears only if an equipment picture could still follow. Otherwise the dumbbell is
  // shown from the start, even while the own picture loads.
  const isWaiting = !isVideo && own.isLoading && equipmentImageUrl !== undefined;
  return (
    <span
      aria-hidden
      className="relative grid size-14 shrink-0 place-items-center overflow-hidden rounded-control bg-surface-2 text-foreground-subtle"
    >
      <ProgressiveImage
        src={shown.src}
        onError={shown.onError}
        className="size-14 object-cover"
        fallback={
          isWaiting ? (
            <Spinner size="sm" />
          ) : (
            <UIcon name={isVideo ? 'play' : 'dumbbell'} size={18} />
          )
        }
      />
      {isVideo && (
        <span className="absolute top-1 left-1 grid size-4 place-items-center rounded-full bg-backdrop text-on-danger">
          <UIcon name="play" size={9} />
        </span>
      )}
    </span>
  );
}
