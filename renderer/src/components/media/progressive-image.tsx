import { type ReactNode, useState } from 'react';
import { cn } from '@/lib/cn';

export interface ProgressiveImageProps {
  /** An address that an element can load, as `useCachedImage` gives it. */
  src?: string | null | undefined;
  alt?: string;
  className?: string;
  placeholderClassName?: string;
  fallback?: ReactNode;
  blurPx?: number;
  transitionMs?: number;
  onError?: () => void;
}

/** A picture that is blurred until it has loaded. Its state belongs to one `src`. */
export const ProgressiveImage = (props: ProgressiveImageProps) => (
  <Picture key={props.src} {...props} />
);

function Picture({
  src,
  alt = '',
  className,
  placeholderClassName,
  fallback,
  blurPx = 10,
  transitionMs = 300,
  onError,
}: ProgressiveImageProps) {
  const [state, setState] = useState<'loading' | 'loaded' | 'failed'>('loading');
  if (!src || state === 'failed') {
    return fallback ?? <div className={cn('bg-surface-2', placeholderClassName ?? className)} />;
  }
  // It keeps its full box meanwhile: a lazy image that is hidden or shrunk may never load.
  const isLoading = state === 'loading';
  return (
    <img
      src={src}
      alt={alt}
      loading="lazy"
      className={cn(isLoading && 'animate-pulse bg-surface-2', className)}
      style={{
        filter: isLoading ? `blur(${blurPx}px)` : 'none',
        transition: `filter ${transitionMs}ms`,
      }}
      onLoad={() => setState('loaded')}
      onError={() => {
        setState('failed');
        onError?.();
      }}
    />
  );
}
