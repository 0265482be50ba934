/*
 * Shows a group's cached picture in a fixed square and falls back to its colour whenever the hook
 * has no source to offer.
 */
import { useCachedImage } from '@/hooks/use-cached-image';

/** A group's picture, else a square of its colour. */
export function GroupEmblem({
  imageUrl,
  color,
}: {
  imageUrl: string | null | undefined;
  color: string;
}) {
  // A failed load is reported back to the hook, which may fetch again or give up; without a src
  // the colour square takes over.
  const { src, onError } = useCachedImage(imageUrl);
  return (
    <span className="grid size-10 shrink-0 place-items-center overflow-hidden rounded-control bg-surface-2">
      {src ? (
        <img src={src} alt="" onError={onError} className="size-full object-cover" />
      ) : (
        <span className="size-4 rounded-inner" style={{ background: color }} />
      )}
    </span>
  );
}
