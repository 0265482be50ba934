import { useRef } from 'react';
import { PageNavigation } from '@/components/ui/page-navigation';
import type { PageNavigationState } from '@/hooks/use-paged-read';

/** Stays in view at the foot of the page shell's body, and starts each page at its top. */
export function ListPager({ paging }: { paging: PageNavigationState }) {
  const foot = useRef<HTMLDivElement>(null);
  const setPageIndex = (page: number) => {
    paging.setPageIndex(page);
    foot.current?.closest('.overflow-y-auto')?.scrollTo(0, 0);
  };
  return (
    <div ref={foot} className="sticky -bottom-6 -mb-6 bg-surface-1 py-2 empty:hidden">
      <PageNavigation paging={{ ...paging, setPageIndex }} />
    </div>
  );
}
