import { useCachedMedia } from '@/hooks/use-cached-media';

/** A group's picture, else a square of its colour. */
export function GroupEmblem({
  imageUrl,
  color,
}: {
  imageUrl: string | null | undefined;
  color: string;
}) {
  const { cachedUrl, retry } = useCachedMedia(imageUrl);
  return (
    <span className="grid size-10 shrink-0 place-items-center overflow-hidden rounded-control bg-surface-2">
      {cachedUrl ? (
        <img src={cachedUrl} alt="" onError={retry} className="size-full object-cover" />
      ) : (
        <span className="size-4 rounded-inner" style={{ background: color }} />
      )}
    </span>
  );
}
