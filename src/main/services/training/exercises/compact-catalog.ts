import { type ExerciseViewer, exerciseSourceOf, muscleIdsOf } from '@shared/exercises/filter';
import { type ExerciseListItem, exerciseSearchMeta } from '@shared/exercises/list-item';
import { exerciseDisplayName } from '@shared/exercises/localized-texts';
import {
  deriveMuscleFilterOptions,
  type MuscleFilterOptions,
} from '@shared/exercises/muscle-selection';
import { browseOrderExercises, type SearchEntry, toSearchEntry } from '@shared/exercises/ranking';
import { findSearchHints, type SearchHint } from '@shared/exercises/search-hints';

type Entry = SearchEntry<ExerciseListItem>;

export interface IndexedExercise {
  /** Searched by every name and by its descriptive texts. */
  readonly full: Entry;
  /** Searched by its stored names alone. */
  readonly byName: Entry;
}

/** Folds an exercise's texts, which is the costly part of a search, and drops what none reads. */
export function indexExercise(whole: ExerciseListItem): IndexedExercise {
  const { metricsSchema: _schema, defaultPrescription: _prescription, ...rest } = whole;
  const item = { ...rest, instructions: null, mediaRefs: [] };
  return {
    // Class labels come in both languages, so one index serves every viewer.
    full: toSearchEntry(item, exerciseSearchMeta(item, 'en')),
    byName: { ...toSearchEntry({ ...item, displayName: null }), item },
  };
}

/** Every exercise that can be chosen, as one viewer sees it, ready to be searched on each keystroke. */
export class CompactCatalog {
  /** In the mirror's order. */
  readonly items: readonly ExerciseListItem[];
  readonly muscleOptions: MuscleFilterOptions;
  /** Sorted by name. */
  readonly nameIndex: readonly Entry[];
  #browsed: { readonly language: string; readonly entries: readonly Entry[] } | null = null;

  constructor(
    private readonly exercises: readonly IndexedExercise[],
    readonly viewer: ExerciseViewer,
  ) {
    this.items = exercises.map(({ full }) => full.item);
    this.muscleOptions = deriveMuscleFilterOptions(this.items.map(muscleIdsOf));
    this.nameIndex = exercises
      .map(({ byName }) => byName)
      .sort((a, b) => a.item.name.localeCompare(b.item.name));
  }

  inBrowseOrder(language: string): readonly Entry[] {
    if (this.#browsed?.language !== language) {
      const { viewerUserId, viewerCompanyId } = this.viewer;
      const entries = this.exercises.map(({ full }) => ({
        ...full,
        isOwn: exerciseSourceOf(full.item, viewerUserId, viewerCompanyId) === 'own',
      }));
      const labelOf = ({ item }: Entry) => exerciseDisplayName(item, language);
      this.#browsed = { language, entries: browseOrderExercises(entries, labelOf) };
    }
    return this.#browsed.entries;
  }

  /** A trainer misspells the name that the screen shows, so those are tried first. */
  hints(query: string, language: string): SearchHint[] {
    const items = this.nameIndex.map(({ item }) => item);
    const shown = items.map((item) => ({ id: item.id, name: exerciseDisplayName(item, language) }));
    const hints = findSearchHints(query, shown);
    return hints.length > 0 ? hints : findSearchHints(query, items);
  }
}
