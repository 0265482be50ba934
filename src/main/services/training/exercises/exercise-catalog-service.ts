/*
 * Answers queries about exercises from the local mirror: filtered pages, details, names, likely
 * duplicates and a search by name. Pages, duplicates and the search share one compact catalogue,
 * which is built in slices and cached; details and names read the mirror directly. Each request
 * first gets a guard bound to its account, and the slow paths call it again after each wait, so
 * that a result can't reach an account that has changed meanwhile. Whole rows are read only for
 * the hits that are returned.
 */
import { setImmediate as nextLoopTurn } from 'node:timers/promises';
import { slices } from '@shared/core/slices';
import type {
  ExerciseCatalogDetailsRequest,
  ExerciseCatalogDuplicatesRequest,
  ExerciseCatalogGlobalSearchRequest,
  ExerciseCatalogNamesRequest,
  ExerciseCatalogPage,
  ExerciseCatalogPageRequest,
  ExerciseCatalogScope,
  ExerciseSearchRow,
} from '@shared/exercises/catalog-requests';
import { matchesExerciseFilter } from '@shared/exercises/filter';
import { type ExerciseListItem, toExerciseListItem } from '@shared/exercises/list-item';
import { exerciseDisplayName } from '@shared/exercises/localized-texts';
import { panelCounts } from '@shared/exercises/panel-counts';
import { rankSearchEntries } from '@shared/exercises/ranking';
import { foldExerciseSearchText } from '@shared/exercises/search-text';
import type {
  DuplicateCheckResult,
  DuplicateMatch,
  ExerciseCandidate,
} from '@shared/matching/duplicates';
import { similarity } from '@shared/matching/similarity';
import { registerLocalReadCache } from '../../persistence/query/read-caches';
import { MirrorReader } from '../../persistence/reader/mirror-reader';
import type { SdkStorageService } from '../../persistence/sdk-storage';
import { CompactCatalog, type IndexedExercise, indexExercise } from './compact-catalog';
import {
  enrichExercises,
  exerciseRows,
  readExerciseDetails,
  readListImages,
} from './enrich-exercises';

/**
 * Runs from the end of a build; reads don't extend it.
 */
const CACHE_LIFE_MS = 30_000;
/** How many exercises are read or scored before the event loop gets a turn. */
const SLICE = 100;
const SHORTEST_QUERY = 2;
/**
 * A score of exactly 0.7 still counts as a duplicate.
 */
const DUPLICATE_THRESHOLD = 0.7;
const MAX_DUPLICATES = 5;
const MAX_SEARCH_ROWS = 20;

/**
 * Leaves out the language, as one catalogue serves every language.
 */
export type CatalogIdentity = Omit<ExerciseCatalogScope, 'language'>;

/** Throws once the request no longer runs for the account and the rights that it began with. */
type Check = () => void;

/**
 * Other code runs during each turn of the loop, so the check comes after the wait and before the
 * slice is used. A list of 250 gives slices of 100, 100 and 50, with three checks.
 */
async function* inSlices<T>(list: readonly T[], check: Check): AsyncGenerator<readonly T[]> {
  for (const slice of slices(list, SLICE)) {
    await nextLoopTurn();
    check();
    yield slice;
  }
}

/** Every window reads exercises through this, so that none has to load the table. */
export class ExerciseCatalogService {
  readonly #reader: MirrorReader;
  /**
   * Part of the scope key: raising it makes the checks of running requests fail.
   */
  #lifecycle = 0;
  /** Finished or still being built: callers with the same key share it. */
  #cached: { readonly key: string; readonly catalog: Promise<CompactCatalog> } | null = null;
  #expiry: NodeJS.Timeout | undefined;

  constructor(
    private readonly store: SdkStorageService,
    private readonly identity: () => CatalogIdentity,
  ) {
    this.#reader = new MirrorReader(store);
    registerLocalReadCache(this);
  }

  async page(request: ExerciseCatalogPageRequest): Promise<ExerciseCatalogPage> {
    const { filter, offset, limit, language } = request;
    // The rest of the method runs without another wait, so this is the last point at which the
    // account has to be checked.
    const catalog = await this.#catalog(this.#guard(request));
    const excluded = new Set(request.excludeIds);
    const matching = catalog
      .inBrowseOrder(language)
      .filter(({ item }) => matchesExerciseFilter(item, filter, catalog.viewer))
      .filter(({ item }) => !excluded.has(item.id));
    const ranked = rankSearchEntries(matching, filter.search);
    // With offset 1 and limit 1, only the second hit is read in full, while `total` counts them
    // all.
    const ids = ranked.slice(offset, offset + limit).map(({ id }) => id);
    // The catalogue's items lack instructions and pictures, so the page reads its rows again. They
    // come in the mirror's order, and the map lets `ids` restore the ranking. A hit whose row is
    // gone by now is missing from the items but still counted in `total`.
    const details = new Map(
      readExerciseDetails(this.#reader, { ids, language }).map((item) => [item.id, item]),
    );
    return {
      items: ids.flatMap((id) => details.get(id) ?? []),
      total: ranked.length,
      catalogTotal: catalog.items.length,
      counts: panelCounts(catalog.items, filter, catalog.viewer),
      muscleOptions: catalog.muscleOptions,
      hints: ranked.length === 0 ? catalog.hints(filter.search, language) : [],
      ...readListImages(this.#reader, ids),
    };
  }

  details(request: ExerciseCatalogDetailsRequest): ExerciseListItem[] {
    // Fails at once, as this method is synchronous and needs no later check.
    this.#guard(request);
    return readExerciseDetails(this.#reader, request);
  }

  names(request: ExerciseCatalogNamesRequest): Record<string, string> {
    this.#guard(request);
    const { ids, language, deletedOnly = false } = request;
    // Including deleted rows brings the live ones too, so the filter below has to pick one side.
    const rows = this.#reader.byIds('exercises', ids, { includeDeleted: deletedOnly });
    return Object.fromEntries(
      [...rows.values()]
        .filter((row) => Boolean(row.deleted_at) === deletedOnly)
        .map((row) => [row.id, exerciseDisplayName(toExerciseListItem(row), language)]),
    );
  }

  async duplicates(
    request: ExerciseCatalogDuplicatesRequest,
  ): Promise<DuplicateCheckResult<ExerciseCandidate>> {
    const check = this.#guard(request);
    const { queryName, excludeId, language } = request;
    // A query of one character skips the catalogue and gives no matches.
    const items = queryName.length < SHORTEST_QUERY ? [] : (await this.#catalog(check)).items;
    const matches: DuplicateMatch<ExerciseCandidate>[] = [];
    for await (const slice of inSlices(items, check)) {
      for (const { id, name: stored, nameI18n } of slice) {
        // The viewer knows an exercise by the name that the library shows.
        const shown = exerciseDisplayName({ name: stored, nameI18n }, language);
        const ofStored = similarity(queryName, stored);
        const ofShown = shown === stored ? ofStored : similarity(queryName, shown);
        // The better of the two names counts. "Kniebeugen" is far from a stored "Squat" but close
        // to the shown "Kniebeuge", so the latter is reported; on a tie it is the stored name.
        const score = Math.max(ofStored, ofShown);
        if (score < DUPLICATE_THRESHOLD || id === excludeId) continue;
        const name = ofShown > ofStored ? shown : stored;
        matches.push({
          entity: { id, name },
          similarity: score,
          matchedField: 'name',
          matchedValue: name,
        });
      }
    }
    return {
      hasPotentialDuplicates: matches.length > 0,
      matches: matches.sort((a, b) => b.similarity - a.similarity).slice(0, MAX_DUPLICATES),
    };
  }

  async globalSearch(request: ExerciseCatalogGlobalSearchRequest): Promise<ExerciseSearchRow[]> {
    const check = this.#guard(request);
    // Measured after folding, so that a query of mere punctuation doesn't build the catalogue.
    if (foldExerciseSearchText(request.query).length < SHORTEST_QUERY) return [];
    const { nameIndex } = await this.#catalog(check);
    const hits = rankSearchEntries(nameIndex, request.query).slice(0, MAX_SEARCH_ROWS);
    // Supplies the texts that the compact items leave out. The hits, not these rows, set the order
    // of the result.
    const rows = this.#reader.byIds(
      'exercises',
      hits.map(({ id }) => id),
    );
    return hits.flatMap(({ id, name }) => {
      const row = rows.get(id);
      if (!row) return [];
      return {
        id,
        name,
        description: row.description ?? null,
        instructions: row.instructions ?? null,
        primary_muscle_group: row.primary_muscle_group ?? null,
        secondary_muscle_group: row.secondary_muscle_group ?? null,
        equipment: row.equipment ?? null,
      };
    });
  }

  /** Also fails every query in progress. */
  clearCache(): void {
    this.#lifecycle += 1;
    this.#forget();
  }

  /**
   * Drops only the reference: those who already await the build still get its result.
   */
  #forget(): void {
    this.#cached = null;
    clearTimeout(this.#expiry);
  }

  /**
   * Without an argument it describes the present account; with a request, the account that the
   * request names.
   */
  #scopeKey({ actorId, companyId }: CatalogIdentity = this.identity()): string {
    return [actorId, companyId, this.store.getAnalyticsScopeRevision(), this.#lifecycle].join();
  }

  #guard(scope: ExerciseCatalogScope): Check {
    const expected = this.#scopeKey(scope);
    const check = () => {
      // Compares the request's account with the present one, so a request for another account
      // fails in the first check below, and a later change fails the next.
      if (!scope.actorId || this.#scopeKey() !== expected) throw new Error('Catalog scope changed');
    };
    check();
    return check;
  }

  /** A build that a change overtakes is still returned; the next read has another key. */
  async #catalog(check: Check): Promise<CompactCatalog> {
    // The catalogue's revision is in this key but not in the scope key, so changed exercises cause
    // a new build without failing the queries under way.
    const key = `${this.#scopeKey()},${this.store.getAnalyticsCatalogRevision()}`;
    // Nothing waits between this lookup and the assignment in `#cache`, so concurrent callers find
    // the same promise.
    const catalog = await (this.#cached?.key === key
      ? this.#cached.catalog
      : this.#cache(key, this.#build(check)));
    check();
    return catalog;
  }

  async #cache(key: string, catalog: Promise<CompactCatalog>): Promise<CompactCatalog> {
    this.#forget();
    const cached = { key, catalog };
    this.#cached = cached;
    try {
      const built = await catalog;
      // A newer build may have taken the place meanwhile, and this one must not set a timer that
      // would drop it. The timer doesn't keep the process alive.
      if (this.#cached === cached) {
        this.#expiry = setTimeout(() => this.#forget(), CACHE_LIFE_MS).unref();
      }
      return built;
    } catch (error) {
      // A failed build isn't kept, so the next query tries again.
      if (this.#cached === cached) this.#forget();
      throw error;
    }
  }

  async #build(check: Check): Promise<CompactCatalog> {
    // Runs in the same turn as the caller's guard, so this is the account that was checked.
    const { actorId = null, companyId = null } = this.identity();
    // The reader's scan has no order, and the mirror's order breaks ties among duplicates.
    const ids = this.store
      .rawSelect('SELECT id FROM exercises WHERE deleted_at IS NULL ORDER BY _rowid_')
      .map(([id]) => String(id));
    const exercises: IndexedExercise[] = [];
    for await (const slice of inSlices(ids, check)) {
      // The query above leaves out deleted exercises only; retired ones drop out here.
      const rows = exerciseRows(this.#reader, slice);
      exercises.push(...enrichExercises(this.#reader, rows).map(indexExercise));
    }
    // The constructor sorts and derives the muscle options in one go, so other work gets a turn
    // first. `#catalog` checks the account afterwards.
    await nextLoopTurn();
    return new CompactCatalog(exercises, { viewerUserId: actorId, viewerCompanyId: companyId });
  }
}
