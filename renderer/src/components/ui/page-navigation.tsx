import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import type { PageNavigationState } from '@/hooks/use-paged-entity';
import { reveal } from '@/lib/input/reveal';
import { Button } from './button';
import { type IconName, UIcon } from './uicon';

interface TurnButtonProps {
  isPossible: boolean;
  onTurn: () => void;
  /** Replaces the word in a narrow column. */
  icon: IconName;
  children: string;
}

/** Not pressable by `aria-disabled` alone: `disabled` would take the focus with every page turned. */
const TurnButton = ({ isPossible, onTurn, icon, children }: TurnButtonProps) => (
  <Button
    type="button"
    variant="ghost"
    size="sm"
    title={children}
    aria-disabled={!isPossible}
    onClick={isPossible ? onTurn : undefined}
    className="aria-disabled:pointer-events-none aria-disabled:opacity-50"
  >
    <UIcon name={icon} className="@min-[260px]:hidden" />
    <span className="@max-[260px]:sr-only">{children}</span>
  </Button>
);

/** Pagination for a list that is longer than a page. */
export function PageNavigation({ paging }: { paging: PageNavigationState | undefined }) {
  const { t } = useTranslation();
  const nav = useRef<HTMLElement>(null);
  if (!paging || paging.total <= paging.pageSize) return null;

  const { pageIndex, pageSize, total, isFetching, canPrevious, canNext, setPageIndex } = paging;
  const from = pageIndex * pageSize + 1;
  const to = Math.min(total, from + pageSize - 1);
  const turn = (step: 1 | -1) => {
    setPageIndex(pageIndex + step);
    // Below a long list, the next page would be seen from its end.
    reveal(nav.current?.parentElement?.querySelector(':scope > :not(nav)'));
  };
  return (
    // The last button's text ends where the list does; its background hangs outwards. A size
    // container takes no width from its content, so in a flex row it needs one of its own.
    <nav
      ref={nav}
      aria-label={t('common.pagination.label')}
      className="@container -mr-2 max-w-[calc(100%+0.5rem)] [contain-intrinsic-inline-size:20rem]"
    >
      <div className="flex items-center justify-end gap-2">
        <span aria-live="polite" className="figures text-foreground-muted">
          {t('common.pagination.range', { from, to, total })}
        </span>
        <TurnButton
          icon="chevron-left"
          isPossible={canPrevious && !isFetching}
          onTurn={() => turn(-1)}
        >
          {t('common.pagination.previous')}
        </TurnButton>
        <TurnButton icon="chevron-right" isPossible={canNext && !isFetching} onTurn={() => turn(1)}>
          {t('common.pagination.next')}
        </TurnButton>
      </div>
    </nav>
  );
}
