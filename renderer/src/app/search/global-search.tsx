/*
 * Shows a dialog that searches several kinds of records and opens the chosen hit in a tab or in
 * the settings. The text goes into the search store, `useSearchResults` reports on the loading,
 * and the hits are read back from the store through its filter. Enter doesn't open a hit directly:
 * it notes the text, and an effect opens the selected hit once loading has ended. Choosing a row
 * opens it at once.
 */
import { useEffect, useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { EmptyNote } from '@/components/ui/empty-note';
import { ErrorState } from '@/components/ui/error-state';
import { Spinner } from '@/components/ui/spinner';
import { useActorScope } from '@/hooks/use-actor-scope';
import { useKeyboard } from '@/hooks/use-keyboard';
import { useUsageOverlay } from '@/hooks/use-usage-overlay';
import { openTab } from '@/stores/layout-store';
import { FinderDialog } from '../finder/finder-dialog';
import { FinderOption } from '../finder/finder-option';
import { filteredResults, useGlobalSearchStore } from './global-search-store';
import { SearchFilters } from './search-filters';
import {
  openResultTab,
  SEARCH_ENTITY_CONFIG,
  type SearchEntityType,
  type SearchResult,
} from './search-result';
import { useSearchResults } from './use-search-results';

export function GlobalSearch() {
  const isOpen = useGlobalSearchStore((search) => search.isOpen);
  const scope = useActorScope();
  useUsageOverlay('global_search', isOpen);
  useKeyboard('ctrl+shift+f', useGlobalSearchStore.getState().toggle, {
    label: 'Global Search',
    category: 'Navigation',
  });
  // Keyed, so that no hit of one identity stays on screen under the next.
  return isOpen && <OpenSearch key={scope} />;
}

/**
 * Closing blanks the store, which is why the hit comes in as an argument and isn't read from the
 * store afterwards.
 */
function open(result: SearchResult): void {
  useGlobalSearchStore.getState().close();
  openResultTab(result, openTab);
}

function OpenSearch() {
  const { t } = useTranslation();
  const listId = useId();
  const search = useGlobalSearchStore();
  const { cut, failed, isLoading, refetch } = useSearchResults();
  const shown = filteredResults(search);
  // Filtering keeps the same objects, so a row can be compared with the selected hit by identity.
  const selected = search.getSelectedResult();
  // Names the kinds that the filter lets through. If clients and tasks were cut and the filter is
  // on tasks, just "Tasks" remains. With none left the string is empty, and the notice that uses
  // it isn't rendered.
  const kindsOf = (types: readonly SearchEntityType[]) =>
    types
      .filter((type) => !search.filter || type === search.filter)
      .map((type) => t(`search.entityPlural.${type}`))
      .join(', ');
  const [cutKinds, failedKinds] = [kindsOf(cut), kindsOf(failed)];

  // Enter right after typing means the first hit of that text, not one still shown for the last.
  const [chosenQuery, setChosenQuery] = useState<string>();
  // False until Enter is pressed, because an undefined `chosenQuery` equals no text. For "xq"
  // followed by Enter it turns true when the hits of "xq" have loaded.
  const isChosen = chosenQuery === search.query && !isLoading;
  useEffect(() => {
    if (!isChosen) return;
    // Without this, `isChosen` would stay true after an Enter that found no hit, and the effect
    // wouldn't run for the next Enter on the same text.
    setChosenQuery(undefined);
    // Read from the store at this moment, since hits or a selection set after the render are
    // missing from `search`.
    const hit = useGlobalSearchStore.getState().getSelectedResult();
    if (hit) open(hit);
  }, [isChosen]);

  return (
    <FinderDialog
      label={t('search.title')}
      placeholder={t('search.title')}
      query={search.query}
      onQueryChange={(text) => {
        // Typing takes back a pending Enter. Otherwise "x", Enter, "q" and a backspace would bring
        // the noted text back and open a hit unasked.
        setChosenQuery(undefined);
        search.setQuery(text);
      }}
      listId={listId}
      selectedId={selected && `${listId}:${search.selectedIndex}`}
      onStep={(step) => (step > 0 ? search.selectNext() : search.selectPrevious())}
      onChoose={() => setChosenQuery(search.query)}
      onClose={search.close}
      status={isLoading && <Spinner size="sm" label={t('common.loading')} />}
    >
      <SearchFilters />
      {failedKinds && (
        <ErrorState
          variant="compact"
          message={t('search.failed', { kinds: failedKinds })}
          onRetry={refetch}
          className="mx-2 mt-2"
        />
      )}
      <div id={listId} role="listbox" tabIndex={-1} className="overflow-y-auto p-2 empty:hidden">
        {shown.map((result, index) => (
          <FinderOption
            key={`${result.type}:${result.id}`}
            id={`${listId}:${index}`}
            icon={SEARCH_ENTITY_CONFIG[result.type].icon}
            label={result.title}
            query={search.query}
            description={result.subtitle}
            hint={t(`search.entityLabel.${result.type}`)}
            selected={result === selected}
            onSelect={() => search.setSelectedIndex(index)}
            onChoose={() => open(result)}
          />
        ))}
      </div>
      {selected ? (
        // Below the list and of a fixed height, so that moving the selection shifts no row.
        <footer className="h-21 shrink-0 border-hairline border-t px-5 py-2 text-2xs text-foreground-muted">
          <p className="truncate font-medium text-foreground">{selected.title}</p>
          <p className="line-clamp-2 h-8">{selected.preview}</p>
          {cutKinds && (
            <p className="mt-1 truncate text-foreground-subtle">
              {t('search.more', { kinds: cutKinds })}
            </p>
          )}
        </footer>
      ) : (
        <div role="status">
          {search.query.trim() && !isLoading ? (
            <EmptyNote className="p-5">{t('common.nothingFound')}</EmptyNote>
          ) : (
            <p className="p-5 text-foreground-muted">{t('search.hint')}</p>
          )}
        </div>
      )}
    </FinderDialog>
  );
}
