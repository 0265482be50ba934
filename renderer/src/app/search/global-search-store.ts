/*
 * Keeps the query, hits, filter and selection of the global search in one store. The selection is
 * a position among the filtered hits, so the setters that change the query, hits or filter put it
 * back to 0. Opening, closing and toggling all start from a blank search.
 */
import { create } from 'zustand';
import { onAccountReset } from '@/stores/account-reset';
import type { SearchEntityType, SearchResult } from './search-result';

export interface GlobalSearchState {
  readonly isOpen: boolean;
  readonly query: string;
  readonly results: readonly SearchResult[];
  /** An index into `filteredResults`. */
  readonly selectedIndex: number;
  readonly filter: SearchEntityType | null;
  open(): void;
  close(): void;
  toggle(): void;
  setQuery(query: string): void;
  setResults(results: readonly SearchResult[]): void;
  setSelectedIndex(index: number): void;
  selectNext(): void;
  selectPrevious(): void;
  setFilter(filter: SearchEntityType | null): void;
  getSelectedResult(): SearchResult | undefined;
}

// The filter goes too: one left over from the last search would hide hits of the next.
const BLANK = { query: '', results: [], selectedIndex: 0, filter: null };

export const filteredResults = ({ results, filter }: GlobalSearchState): readonly SearchResult[] =>
  filter ? results.filter(({ type }) => type === filter) : results;

export const useGlobalSearchStore = create<GlobalSearchState>((set, get) => ({
  ...BLANK,
  isOpen: false,
  open: () => set({ ...BLANK, isOpen: true }),
  close: () => set({ ...BLANK, isOpen: false }),
  toggle: () => set({ ...BLANK, isOpen: !get().isOpen }),
  // The old hits stay until `setResults` replaces them, so for a while they may belong to the
  // previous text.
  setQuery: (query) => set({ query, selectedIndex: 0 }),
  setResults: (results) => set({ results, selectedIndex: 0 }),
  setSelectedIndex: (selectedIndex) => set({ selectedIndex }),
  selectNext() {
    // With three hits shown, index 2 stays where it is, as 3 is not below 3. An empty list is left
    // at 0.
    const next = get().selectedIndex + 1;
    if (next < filteredResults(get()).length) set({ selectedIndex: next });
  },
  selectPrevious: () => set({ selectedIndex: Math.max(0, get().selectedIndex - 1) }),
  setFilter: (filter) => set({ filter, selectedIndex: 0 }),
  // Undefined when the filter leaves no hit.
  getSelectedResult: () => filteredResults(get())[get().selectedIndex],
}));

// Hits of one account must not outlast it.
onAccountReset(useGlobalSearchStore.getState().close);
