import { startTransition, useContext, useEffect, useState } from 'react';
import { afterPaint } from '@/lib/after-paint';
import { DrawnAhead } from '@/lib/tabs/drawn-ahead';

/**
 * True until a page's first content has been painted; what lies further down can follow then.
 * Without it, the page has content from its first rendering on.
 */
export function useFirstScreenful(hasContent = true): boolean {
  const [isFirst, setFirst] = useState(true);
  const isAhead = useContext(DrawnAhead) !== null;
  if (isFirst && isAhead && hasContent) setFirst(false);
  useEffect(() => {
    if (hasContent) return afterPaint(() => startTransition(() => setFirst(false)));
  }, [hasContent]);
  return isFirst;
}
