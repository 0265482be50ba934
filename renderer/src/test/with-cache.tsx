import type { ReactNode } from 'react';
import { createQueryClient } from '@/lib/query-client';
import { QueryClientProvider } from '@/lib/view-query';

/** A query cache as pages have it, and the wrapper that gives it to what is rendered. */
export function withCache() {
  const cache = createQueryClient();
  const wrapper = ({ children }: { children: ReactNode }) => (
    <QueryClientProvider client={cache}>{children}</QueryClientProvider>
  );
  return { cache, wrapper };
}
