import { Fragment, type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui';

interface SliceProps<Item> {
  items: readonly Item[];
  initialCount: number;
  selectedId?: unknown;
  renderItem: (item: Item) => ReactNode;
}

/** Mounts the start of a long list, plus the selected item. A new `scope` starts over. */
export function TaskVisibleList<Item extends { id: string }>({
  scope,
  ...slice
}: SliceProps<Item> & { scope: string }) {
  return <Slice key={scope} {...slice} />;
}

function Slice<Item extends { id: string }>({
  items,
  initialCount,
  selectedId,
  renderItem,
}: SliceProps<Item>) {
  const { t } = useTranslation();
  const [count, setCount] = useState(initialCount);
  const mounted = items.filter(({ id }, index) => index < count || id === selectedId);
  return (
    <>
      {mounted.map((item) => (
        <Fragment key={item.id}>{renderItem(item)}</Fragment>
      ))}
      {mounted.length < items.length && (
        <div className="flex flex-wrap items-center justify-between gap-1 p-1 text-2xs text-foreground-subtle">
          {t('tasks.board.visibleCount', { count: mounted.length, total: items.length })}
          <Button size="sm" variant="secondary" onClick={() => setCount(count + initialCount)}>
            {t('tasks.board.showMore')}
          </Button>
        </div>
      )}
    </>
  );
}
