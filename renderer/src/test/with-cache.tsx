import type { ReactNode } from 'react';
import { createQueryClient } from '@/lib/query/query-client';
import { QueryClientProvider } from '@/lib/query/view-query';

/** A query cache as pages have it, and the wrapper that gives it to what is rendered. */
export function withCache() {
  const cache = createQueryClient();
  const wrapper = ({ children }: { children: ReactNode }) => (
    <QueryClientProvider client={cache}>{children}</QueryClientProvider>
  );
  return { cache, wrapper };
}
