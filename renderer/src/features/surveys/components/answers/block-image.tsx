/*
 * Shows an image once the cache hook has a src for it. Until then a box of fixed size holds a
 * spinner while loading, or else an icon labelled with the alt text.
 */
import { Spinner, UIcon } from '@/components/ui';
import { useCachedImage } from '@/hooks/use-cached-image';
import { cn } from '@/lib/cn';

export function BlockImage({
  source,
  alt,
  className,
}: {
  source: string | null;
  alt: string;
  className: string;
}) {
  const { src, isLoading, onError } = useCachedImage(source, 'default');
  if (src)
    return (
      <img
        src={src}
        alt={alt}
        onError={onError}
        className={cn('max-w-full rounded-control', className)}
      />
    );
  return (
    <div className="grid h-16 w-28 place-items-center rounded-control bg-surface-2 text-foreground-subtle">
      {isLoading ? <Spinner size="sm" /> : <UIcon name="image" label={alt} />}
    </div>
  );
}
