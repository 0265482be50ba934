/*
 * Draws a row of buttons that narrow the hits to one kind, with "All" in front. Each button reads
 * and sets the filter in the search store, so the list and the row need no props between them.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui/uicon';
import { useGlobalSearchStore } from './global-search-store';
import { SEARCH_ENTITY_CONFIG, SEARCH_ENTITY_TYPES, type SearchEntityType } from './search-result';

export function SearchFilters() {
  const { t } = useTranslation();
  return (
    <div className="flex h-11 shrink-0 items-center gap-1 border-hairline border-b px-3">
      <Filter type={null} label={t('search.all')}>
        {t('search.all')}
      </Filter>
      {SEARCH_ENTITY_TYPES.map((type) => (
        <Filter key={type} type={type} label={t(`search.entityPlural.${type}`)}>
          <UIcon name={SEARCH_ENTITY_CONFIG[type].icon} />
        </Filter>
      ))}
    </div>
  );
}

interface FilterProps {
  /**
   * Null stands for no filter and belongs to the "All" button.
   */
  type: SearchEntityType | null;
  label: string;
  children: ReactNode;
}

function Filter({ type, label, children }: FilterProps) {
  // Selects a boolean, so a button renders again when its own state flips. Pressing the chosen
  // kind once more returns to null, while "All" stays pressed when clicked again.
  const isChosen = useGlobalSearchStore((search) => search.filter === type);
  return (
    <button
      type="button"
      title={label}
      aria-label={label}
      aria-pressed={isChosen}
      // The field keeps the focus, so typing and the arrow keys go on working.
      onMouseDown={(event) => event.preventDefault()}
      onClick={() => useGlobalSearchStore.getState().setFilter(isChosen ? null : type)}
      className="flex h-7 items-center rounded-full px-2.5 text-foreground-muted hover:text-foreground aria-pressed:bg-highlight aria-pressed:text-foreground"
    >
      {children}
    </button>
  );
}
