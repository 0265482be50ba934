import type { ExerciseFilter } from './filter';
import type { ExerciseListItem } from './list-item';
import type { MuscleFilterOptions } from './muscle-selection';
import type { PanelCounts } from './panel-counts';
import type { SearchHint } from './search-hints';

export const CATALOG_MAX_PAGE_SIZE = 50;
export const CATALOG_MAX_IDS = 350;

/** Whom the window believes to be signed in. A request for anybody else is refused. */
export interface ExerciseCatalogScope {
  readonly actorId: string | null | undefined;
  readonly companyId: string | null | undefined;
  readonly language: string;
}

export interface ExerciseCatalogPageRequest extends ExerciseCatalogScope {
  readonly filter: ExerciseFilter;
  readonly excludeIds?: readonly string[];
  readonly offset: number;
  readonly limit: number;
}

export interface ExerciseCatalogDetailsRequest extends ExerciseCatalogScope {
  readonly ids: readonly string[];
  /** For plans and sessions, which go on using an exercise after it has left the library. */
  readonly includeDeleted?: boolean;
}

export interface ExerciseCatalogNamesRequest extends ExerciseCatalogScope {
  readonly ids: readonly string[];
  readonly deletedOnly?: boolean;
}

export interface ExerciseCatalogDuplicatesRequest extends ExerciseCatalogScope {
  readonly queryName: string;
  readonly excludeId?: string;
}

export interface ExerciseCatalogGlobalSearchRequest extends ExerciseCatalogScope {
  readonly query: string;
}

export interface ExerciseCatalogPage {
  readonly items: readonly ExerciseListItem[];
  readonly total: number;
  readonly catalogTotal: number;
  /** Like `muscleOptions`, not narrowed by the search or by exclusions. */
  readonly counts: PanelCounts;
  readonly muscleOptions: MuscleFilterOptions;
  /** Only when a search found nothing. */
  readonly hints: readonly SearchHint[];
  /** By exercise id: the media id of its list image. */
  readonly media: Readonly<Record<string, string>>;
  /** By exercise id: the image address of its first equipment that has one. */
  readonly equipmentImages: Readonly<Record<string, string>>;
}

export interface ExerciseSearchRow {
  readonly id: string;
  readonly name: string;
  readonly description: string | null;
  readonly instructions: string | null;
  readonly primary_muscle_group: string | null;
  readonly secondary_muscle_group: string | null;
  readonly equipment: string | null;
}

/** A substitute that the server suggests; the best comes first. */
export interface ExerciseAlternative {
  readonly exercise_id: string;
  readonly name?: string;
  /** From 0 to 1. */
  readonly score?: number;
}
