import { Fragment, type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui';

interface TaskVisibleListProps<Item> {
  items: readonly Item[];
  /** Names the filters and the account. */
  scope: string;
  initialCount: number;
  selectedId?: unknown;
  renderItem: (item: Item) => ReactNode;
}

/** Mounts the start of a long list, plus the selected item. A new `scope` starts over. */
export function TaskVisibleList<Item extends { id: string }>({
  items,
  scope,
  initialCount,
  selectedId,
  renderItem,
}: TaskVisibleListProps<Item>) {
  const { t } = useTranslation();
  const [state, setState] = useState({ scope, count: initialCount });
  // Not by a key: the items that pass both filters stay as they are.
  if (state.scope !== scope) setState({ scope, count: initialCount });
  const mounted = items.filter(({ id }, index) => index < state.count || id === selectedId);
  return (
    <>
      {mounted.map((item) => (
        <Fragment key={item.id}>{renderItem(item)}</Fragment>
      ))}
      {mounted.length < items.length && (
        <div className="flex flex-wrap items-center justify-between gap-1 p-1 text-2xs text-foreground-subtle">
          {t('tasks.board.visibleCount', { count: mounted.length, total: items.length })}
          <Button
            size="sm"
            variant="secondary"
            onClick={() => setState({ scope, count: state.count + initialCount })}
          >
            {t('tasks.board.showMore')}
          </Button>
        </div>
      )}
    </>
  );
}
