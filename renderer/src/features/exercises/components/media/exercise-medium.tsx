/*
 * Shows one medium of an exercise: by its type, ExerciseMedium picks a cached picture, a cached
 * video or a button that opens the address outside the app. Picture and video ask for the media id
 * first and fall back to the address when there is none. Both use the same pulsing placeholder
 * while there is nothing to show yet. The category comes from the caller and goes unchanged to the
 * cached components.
 */
import type { MediaRef } from '@shared/exercises/exercise-columns';
import type { MediaCategory } from '@shared/media/media-category';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { CachedVideo } from '@/components/media/cached-video';
import { Button, Dialog, ErrorState, UIcon } from '@/components/ui';
import { useCachedMedia } from '@/hooks/use-cached-media';
import { cn } from '@/lib/cn';
import { openExternal } from '@/lib/open-external';

/**
 * The type is dropped because ExerciseMedium has already branched on it. The category is added
 * because the cached components need it beside the id or address.
 */
type Source = Omit<MediaRef, 'type'> & { category: MediaCategory };

/** In a narrow window the detail is as wide as the page, and a full picture would fill it. */
const MAX_HEIGHT = 'max-[1000px]:max-h-32';

const placeholder = (
  <div className={cn('aspect-video animate-pulse rounded-control bg-surface-2', MAX_HEIGHT)} />
);

export function CachedExerciseImage({ url, mediaId, category, alt }: Source & { alt: string }) {
  const { t } = useTranslation();
  const { cachedUrl, isLoading, isPending, retry, onError } = useCachedMedia(mediaId ?? url, {
    category,
  });
  // Has to stand above the early returns below, since hooks must run in the same order on each
  // render.
  const [isEnlarged, setIsEnlarged] = useState(false);
  if (isLoading || isPending) return placeholder;
  // Both waiting flags are down here, so a missing address means that loading ended without a
  // picture, and the user gets a retry.
  if (!cachedUrl)
    return (
      <ErrorState variant="compact" message={t('workouts.library.imageFailed')} onRetry={retry} />
    );
  // The small picture and the enlarged one share one cached address and one error handler, so a
  // failure of either reaches the hook.
  return (
    <>
      <button
        type="button"
        title={t('workouts.library.enlarge')}
        onClick={() => setIsEnlarged(true)}
        className="rounded-control"
      >
        <img
          src={cachedUrl}
          alt={alt}
          loading="lazy"
          onError={onError}
          className={cn(
            'aspect-video w-full rounded-control bg-surface-2 object-contain',
            MAX_HEIGHT,
          )}
        />
      </button>
      <Dialog open={isEnlarged} size="large" title={alt} onClose={() => setIsEnlarged(false)}>
        <img
          src={cachedUrl}
          alt={alt}
          onError={onError}
          className="max-h-[75vh] w-full object-contain"
        />
      </Dialog>
    </>
  );
}

/** A bare media id has no storage key to derive a poster from, so that comes from the address. */
export const CachedExerciseVideo = ({ url, mediaId, thumbnailUrl, category }: Source) => (
  <CachedVideo
    src={mediaId ?? url}
    posterSrc={url}
    poster={thumbnailUrl}
    category={category}
    preload="metadata"
    fallback={placeholder}
    className={cn('w-full rounded-control object-contain', MAX_HEIGHT)}
  />
);

interface ExerciseMediumProps {
  medium: MediaRef;
  category: MediaCategory;
  alt: string;
}

export function ExerciseMedium({ medium, category, alt }: ExerciseMediumProps) {
  const { t } = useTranslation();
  if (medium.type === 'image')
    return <CachedExerciseImage {...medium} category={category} alt={alt} />;
  if (medium.type === 'video') return <CachedExerciseVideo {...medium} category={category} />;
  // Whatever is neither image nor video ends up here. The title carries the full address, because
  // the button shows only a label, which may be cut off.
  return (
    <Button
      type="button"
      variant="secondary"
      title={medium.url}
      onClick={() => openExternal(medium.url)}
    >
      <UIcon name="external-link" size={14} />
      <span className="truncate">{medium.label ?? t('workouts.library.watchOnYoutube')}</span>
    </Button>
  );
}
