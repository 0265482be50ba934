import { useTranslation } from 'react-i18next';
import type { PageNavigationState } from '@/hooks/use-paged-entity';
import { Button } from './button';

/** The way through a list that is longer than a page. */
export function PageNavigation({ paging }: { paging: PageNavigationState | undefined }) {
  const { t } = useTranslation();
  if (!paging || paging.total <= paging.pageSize) return null;

  const { pageIndex, pageSize, total, isFetching, canPrevious, canNext, setPageIndex } = paging;
  const from = pageIndex * pageSize + 1;
  const to = Math.min(total, from + pageSize - 1);
  return (
    // The last button's text ends where the list does; its ground hangs outwards.
    <nav
      aria-label={t('common.pagination.label')}
      className="-mr-2 flex items-center justify-end gap-2"
    >
      <span aria-live="polite" className="figures text-foreground-muted">
        {t('common.pagination.range', { from, to, total })}
      </span>
      <Button
        type="button"
        variant="ghost"
        size="sm"
        disabled={!canPrevious || isFetching}
        onClick={() => setPageIndex(pageIndex - 1)}
      >
        {t('common.pagination.previous')}
      </Button>
      <Button
        type="button"
        variant="ghost"
        size="sm"
        disabled={!canNext || isFetching}
        onClick={() => setPageIndex(pageIndex + 1)}
      >
        {t('common.pagination.next')}
      </Button>
    </nav>
  );
}
