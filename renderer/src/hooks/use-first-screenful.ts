import { startTransition, useEffect, useState } from 'react';
import { afterPaint } from '@/lib/after-paint';

/**
 * True until a page's first content has been painted; what lies further down can follow then.
 * Without it, the page has content from its first rendering on.
 */
export function useFirstScreenful(hasContent = true): boolean {
  const [isFirst, setFirst] = useState(true);
  useEffect(() => {
    if (hasContent) return afterPaint(() => startTransition(() => setFirst(false)));
  }, [hasContent]);
  return isFirst;
}
