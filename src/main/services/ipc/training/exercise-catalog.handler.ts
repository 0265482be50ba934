/*
 * Answers reads of the exercise catalogue: pages, details, names, similar exercises and a global
 * search. Each request carries a scope of account, company and language beside its own fields;
 * scoped checks both parts and merges them into the one argument that the catalogue gets. Input
 * that fails is refused with a fixed text for that request, before the catalogue is asked.
 */
import { CATALOG_MAX_IDS, CATALOG_MAX_PAGE_SIZE } from '@shared/exercises/catalog-requests';
import { normalizeExerciseSource } from '@shared/exercises/filter';
import { type ZodType, z } from 'zod';
import { exerciseCatalog } from '../../training/exercises/exercise-catalog';
import { BaseIpcHandler } from '../base-ipc-handler';
import { refuse, unlabelled } from '../failure';
import type { RequestTable } from '../request-table';

const failure = unlabelled('[ExerciseCatalog] Read failed:');

/**
 * refuse does not return, it ends the request with the given answer; so a caller of parsed can
 * rely on having valid data.
 */
function parsed<T>(schema: ZodType<T>, value: unknown, error: string): T {
  const result = schema.safeParse(value);
  return result.success ? result.data : refuse({ success: false, error });
}

/** An id of another type is simply not the signed-in one, which the service refuses. */
const scope = z.object({
  actorId: z.string().nullable().catch(null),
  companyId: z.string().nullable().catch(null),
  language: z.string().max(80),
});

/**
 * Both schemas read the same request and drop the keys they do not know, so neither objects to the
 * other's fields. The scope comes first: with language 7 and a wrong limit, the answer is 'Invalid
 * catalog request'. An actorId of 7 becomes null instead and is left to the service.
 */
const scoped =
  <T>(fields: ZodType<T>, invalid: string) =>
  ([request]: readonly unknown[]): [z.infer<typeof scope> & T] => [
    { ...parsed(scope, request, 'Invalid catalog request'), ...parsed(fields, request, invalid) },
  ];

const strings = z.array(z.string());
/**
 * An empty list passes, an empty id does not.
 */
const ids = z.array(z.string().min(1).max(256)).max(CATALOG_MAX_IDS);
const queryText = z.string().max(1000);

/**
 * offset starts at 0 and limit at 1. The lists in the filter are required, while source may be
 * left out or unknown, since normalizeExerciseSource turns it into a usable value.
 */
const page = z.object({
  filter: z.object({
    search: z.string(),
    gear: strings,
    movement: strings,
    muscleSelection: z.object({ group: z.string().nullable().catch(null), muscleIds: strings }),
    source: z.unknown().optional().transform(normalizeExerciseSource),
  }),
  excludeIds: strings.optional(),
  offset: z.int().min(0),
  limit: z.int().min(1).max(CATALOG_MAX_PAGE_SIZE),
});

export class ExerciseCatalogIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    exerciseCatalogPage: {
      label: 'Read exercises',
      args: scoped(page, 'Invalid catalog page'),
      run: ([request]) => exerciseCatalog.page(request),
      failure,
    },
    exerciseCatalogDetails: {
      label: 'Read exercise details',
      args: scoped(
        z.object({ ids, includeDeleted: z.boolean().optional() }),
        'Invalid catalog IDs',
      ),
      run: ([request]) => exerciseCatalog.details(request),
      failure,
    },
    exerciseCatalogNames: {
      label: 'Read exercise names',
      args: scoped(z.object({ ids, deletedOnly: z.boolean().optional() }), 'Invalid catalog IDs'),
      run: ([request]) => exerciseCatalog.names(request),
      failure,
    },
    exerciseCatalogDuplicates: {
      label: 'Find similar exercises',
      args: scoped(
        z.object({ queryName: queryText, excludeId: z.string().optional() }),
        'Invalid duplicate query',
      ),
      run: ([request]) => exerciseCatalog.duplicates(request),
      failure,
    },
    exerciseCatalogGlobalSearch: {
      label: 'Search exercises',
      args: scoped(z.object({ query: queryText }), 'Invalid global catalog query'),
      run: ([request]) => exerciseCatalog.globalSearch(request),
      failure,
    },
  };
}
