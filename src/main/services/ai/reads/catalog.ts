/*
 * Serves catalogue data: foods, recipes, library tables and templates. `catalog` lists one kind
 * and `catalogRecord` resolves one table and id. Library and template tables come through the
 * request's `AiReadSession`, which reads each once, while foods and recipes come from the
 * nutrition modules and the food endpoint. Listed library and template rows must pass the strict
 * `isAccessible`; a lookup by id asks only for `isReadable`, so a plan's reference still resolves
 * after its row was deleted or retired.
 */
import { requireAi, requireInput } from '@shared/ai/ai-error';
import type { AiClientContext } from '@shared/ai/records';
import { asRecord, type UnknownRecord } from '@shared/core/guards';
import { slices } from '@shared/core/slices';
import { ApiEndpoints } from '@shared/sdk/schema/endpoints';
import { searchFoods } from '../../nutrition/foods';
import { listCompanyRecipes } from '../../nutrition/recipes';
import { callEndpoint, recordsOf } from '../../sdk/call-endpoint';
import { key } from '../digests';
import { type AiDataset, type AiReadSession, type AiRecord, asRecords } from './read-session';

const FOODS_PER_REQUEST = 100;

/**
 * The key `undefined` stands for a request that names no kind. A kind without an entry yields no
 * tables, which `catalog` turns into an input error.
 */
type TablesByKind = ReadonlyMap<string | undefined, readonly string[]>;

const LIBRARY_TABLES: TablesByKind = new Map([
  [
    'exercise',
    ['exercises', 'exercise_translations', 'exercise_alternatives', 'equipment_variants'],
  ],
  ['equipment', ['equipment']],
  ['knowledge', ['kb_courses', 'kb_modules', 'kb_lessons']],
]);

/**
 * The `undefined` entry is a selection, not the sum of the others: tasks, surveys, phases and
 * workout plans have to be asked for by kind.
 */
const TEMPLATE_TABLES: TablesByKind = new Map([
  ['workout', ['workout_plans', 'workout_templates']],
  ['nutrition', ['nutrition_templates']],
  ['supplement', ['supplement_templates', 'supplement_template_items']],
  ['habit', ['company_habit_templates']],
  ['task', ['task_templates']],
  ['survey', ['surveys']],
  ['phase', ['phases']],
  [
    undefined,
    ['workout_templates', 'nutrition_templates', 'supplement_templates', 'company_habit_templates'],
  ],
]);

/**
 * The set drops repeats, such as `workout_templates`, which stands under two keys.
 */
const tablesOf = (kinds: TablesByKind) => new Set([...kinds.values()].flat());
const [LIBRARY, TEMPLATES] = [tablesOf(LIBRARY_TABLES), tablesOf(TEMPLATE_TABLES)];
/**
 * In these tables a `user_id` marks a row as somebody's own. A row without one is open to the
 * whole company, or to everybody if it names no company either.
 */
const PERSONAL = new Set(['exercises', 'equipment_variants', 'food_database', 'phases']);

/** Some tables hold templates beside the clients' own rows. A row of a client is never one. */
const isTemplate = (row: UnknownRecord) =>
  !row.client_contract_id && (row.is_template ?? !row.user_id) === true;

/** Plans go on naming an exercise that has left the library, or a colleague's own. */
const isReadable = ({ table, row }: AiRecord, { identity }: AiClientContext): boolean =>
  (!row.company_id || row.company_id === identity.companyId) &&
  (!TEMPLATES.has(table) || isTemplate(row));

/** Whether a catalogue row is the trainer's to use. */
export const isAccessible = (record: AiRecord, ctx: AiClientContext): boolean => {
  const { table, row } = record;
  // An exercise with the `user_id` of a colleague is refused and one without a `user_id` passes.
  // In tables outside `PERSONAL` the column is not looked at here.
  const isOwn = !PERSONAL.has(table) || !row.user_id || row.user_id === ctx.identity.actorId;
  return !row.deleted_at && !row.is_retired && isOwn && isReadable(record, ctx);
};

/**
 * Batches go out one after another, so 250 ids take three requests. An id that the server doesn't
 * know is simply absent from the result: callers can't match results to ids by position.
 */
export async function foodsByIds(ids: readonly string[]): Promise<UnknownRecord[]> {
  const found: UnknownRecord[] = [];
  for (const batch of slices(ids, FOODS_PER_REQUEST)) {
    const query = { ids: batch.join(',') };
    // The list is taken from `results`, and from `foods` only if `results` is null or absent. An
    // empty `results` therefore counts as the answer.
    const { results, foods } = asRecord(await callEndpoint(ApiEndpoints.foodByIDs, { query }));
    found.push(...recordsOf<UnknownRecord>(results ?? foods));
  }
  return found;
}

const recipes = async () => (await listCompanyRecipes()).map(asRecord);

async function foodSearch(query: string): Promise<AiDataset> {
  // Spaces don't count towards the minimum: " a " has one character left and is refused before a
  // request is made.
  requireInput(query.trim().length >= 2, 'Lebensmittelsuche benötigt mindestens zwei Zeichen.');
  const hits = await searchFoods(query.trim(), FOODS_PER_REQUEST);
  return {
    records: asRecords('food_database', hits.map(asRecord)),
    status: 'partial',
    notes: [
      'Die bestehende Lebensmittelsuche liefert maximal 100 relevante Treffer; dies ist kein vollständiger Katalogexport.',
    ],
  };
}

/** The server applies the query to foods only; every other kind is returned whole. */
export async function catalog(
  reads: AiReadSession,
  kind: string,
  templateKind: string | undefined,
  query: string,
): Promise<AiDataset> {
  if (kind === 'food') return foodSearch(query);
  if (kind === 'recipe')
    return { records: asRecords('company_recipes', await recipes()), status: 'complete' };
  // `templateKind` matters for templates alone. Left out, it selects the default tables; an
  // unknown one selects none and is refused below.
  const tables = kind === 'template' ? TEMPLATE_TABLES.get(templateKind) : LIBRARY_TABLES.get(kind);
  requireInput(tables, 'Unbekannter Katalogtyp.');
  // The tables are read side by side, yet the result keeps their order in the map. If one read
  // fails, the whole call fails, so that 'complete' is never said of a part.
  const sources = await Promise.all(
    tables.map(async (table) => ({ table, ...(await reads.table(table)) })),
  );
  return {
    records: sources
      .flatMap(({ table, rows }) => asRecords(table, rows))
      .filter((record) => isAccessible(record, reads.context)),
    status: 'complete',
  };
}

/**
 * Fetches the rows among which the id is sought, with the message for the case that none fits. A
 * table that is in neither set gives no rows, so naming, say, a table of contracts ends in
 * 'not_found' without a read.
 */
async function candidates(reads: AiReadSession, table: string, id: string) {
  if (table === 'food_database')
    return { rows: await foodsByIds([id]), missing: 'Lebensmittel nicht mehr verfügbar.' };
  if (table === 'company_recipes')
    return { rows: await recipes(), missing: 'Rezept nicht mehr verfügbar.' };
  const isCatalogue = LIBRARY.has(table) || TEMPLATES.has(table);
  // `true` includes deleted rows, which older plans may still refer to.
  return {
    rows: isCatalogue ? (await reads.table(table, true)).rows : [],
    missing: 'Katalogreferenz nicht verfügbar.',
  };
}

/** Table and id may come from an assistant: beside clients' own rows, only templates are returned. */
export async function catalogRecord(reads: AiReadSession, table: string, id: string) {
  const { rows, missing } = await candidates(reads, table, id);
  const row = rows.find((each) => key(each) === id);
  // A row that doesn't exist and one that may not be read give the same error, so the answer
  // doesn't reveal which it was.
  requireAi(row && isReadable({ table, row }, reads.context), 'not_found', missing);
  return row;
}
