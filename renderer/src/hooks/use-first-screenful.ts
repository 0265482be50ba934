import { startTransition, useEffect, useState } from 'react';
import { afterPaint } from '@/lib/after-paint';

/** True until a page's first rendering has been painted; what lies further down can follow then. */
export function useFirstScreenful(): boolean {
  const [isFirst, setFirst] = useState(true);
  useEffect(() => afterPaint(() => startTransition(() => setFirst(false))), []);
  return isFirst;
}
