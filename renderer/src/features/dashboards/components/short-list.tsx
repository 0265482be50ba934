/*
 * Cuts a list to its first items and lets the user open the rest. It doesn't sort, so callers must
 * rank the items before they pass them in.
 */
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { LinkButton } from '@/components/report/report-layout';

interface ShortListProps<Item> {
  items: readonly Item[];
  limit: number;
  /**
   * Gets all visible items in one call, so a caller can put them into a single table.
   */
  children: (shown: readonly Item[]) => ReactNode;
}

/** The first few of a list, with a toggle for all of them. */
export function ShortList<Item>({ items, limit, children }: ShortListProps<Item>) {
  const { t } = useTranslation();
  // Stays as it is when `items` change. With a limit of 8, a list of 8 has no toggle; one of 9
  // shows 8 and a toggle that names 9.
  const [isExpanded, setExpanded] = useState(false);
  return (
    <>
      {children(isExpanded ? items : items.slice(0, limit))}
      {items.length > limit && (
        <LinkButton aria-expanded={isExpanded} onClick={() => setExpanded(!isExpanded)}>
          {isExpanded
            ? t('analytics.trainerDashboard.showLess')
            : t('analytics.trainerDashboard.showAll', { count: items.length })}
        </LinkButton>
      )}
    </>
  );
}
