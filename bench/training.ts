/** The exercise catalogue with 1,200 exercises, and a progress report over 10,000 sets. */
import { installHealthProtection } from '@main/services/persistence/health/install';
import { mirrorReader } from '@main/services/persistence/reader/mirror-reader';
import { sdkStorage } from '@main/services/persistence/sdk-storage';
import { ExerciseCatalogService } from '@main/services/training/exercises/exercise-catalog-service';
import { readProgressReport } from '@main/services/training/sessions/session-reads';
import { EQUIPMENT_CLASSES } from '@shared/exercises/equipment-classes';
import { EMPTY_EXERCISE_FILTER } from '@shared/exercises/filter';
import { MOVEMENT_PATTERNS } from '@shared/exercises/movement-patterns';
import { MUSCLE_MAP_VOCABULARY } from '@shared/training/muscle-regions';
import { type Figure, withinFrame, withinStall } from './measuring/figure';
import { onStandInDesktop } from './measuring/on-stand-in-desktop';
import { instant, list, uuid } from './measuring/sample-values';
import { longestStall, median, milliseconds } from './measuring/times';

const EXERCISES = 1200;
const SESSIONS = 500;
/**
 * 500 sessions of 5 entries make 2,500 entries, and 4 sets for each of those make the 10,000 sets.
 */
const ENTRIES = SESSIONS * 5;
const SETS = ENTRIES * 4;
const SCOPE = { actorId: uuid(9, 0), companyId: uuid(9, 1), language: 'de' };
const CONTRACT = uuid(9, 2);
const LIFTS = [
  'Bankdrücken',
  'Kreuzheben',
  'Kniebeuge',
  'Rudern',
  'Überkopfdrücken',
  'Ausfallschritt',
];

/**
 * Wraps round at the end of the list: with the six lifts, 8 gives index 2, 'Kniebeuge'. An empty
 * list gives undefined.
 */
const nth = <T>(items: readonly T[], n: number) => items[n % items.length];

/**
 * Ids follow from a kind and a running number, so a child row can name its parent by computing the
 * id again. The kinds must therefore stay distinct, and the numbers used below must match those of
 * the parent table.
 */
function fill(): void {
  const store = (table: string, kind: number, count: number, row: (n: number) => object) =>
    sdkStorage.storeRows(
      table,
      list(count, (n) => ({ id: uuid(kind, n), updated_at: instant(n), ...row(n) })),
    );
  // Exercise n takes four muscles, seven places apart in the vocabulary: exercise 3 takes places
  // 3, 10, 17 and 24, wrapped at the end.
  store('exercises', 1, EXERCISES, (n) => ({
    name: `Exercise number ${n}`,
    description: 'Eine Übung mit großem Bewegungsumfang, die Kraft und Kontrolle verlangt. '.repeat(
      2,
    ),
    instructions: 'Spannung aufbauen, kontrolliert absenken und zügig zurückkehren. '.repeat(8),
    j_name_i18n: { de: `${nth(LIFTS, n)} Variante ${n}` },
    j_aliases: [`Alias ${n}`],
    movement_pattern: nth(MOVEMENT_PATTERNS, n)?.key,
    j_muscle_engagements: list(4, (k) => ({ muscle_id: nth(MUSCLE_MAP_VOCABULARY, n + k * 7) })),
  }));
  store('equipment', 2, 40, (n) => ({
    name: `Gerät ${n}`,
    category: nth(EQUIPMENT_CLASSES, n)?.key,
  }));
  store('exercise_equipment', 3, EXERCISES, (n) => ({
    exercise_id: uuid(1, n),
    equipment_id: uuid(2, n % 40),
  }));
  store('workout_sessions', 4, SESSIONS, (n) => ({
    client_contract_id: CONTRACT,
    status: 'completed',
    started_at: instant(n * 1440),
  }));
  // Entry 1003 belongs to session 3 and uses exercise 13. The whole history draws on the first 30
  // exercises only.
  store('workout_session_exercises', 5, ENTRIES, (n) => ({
    workout_session_id: uuid(4, n % SESSIONS),
    exercise_id: uuid(1, n % 30),
  }));
  // Set 2501 belongs to entry 1, so the four sets of an entry lie 2,500 rows apart in the order of
  // writing.
  store('workout_session_sets', 6, SETS, (n) => ({
    workout_session_exercise_id: uuid(5, n % ENTRIES),
    status: 'completed',
    actual_reps: 8,
    actual_weight_kg: 60,
  }));
}

/**
 * Runs the rounds one after another and tells each its number, from which typed derives the length
 * of the search.
 */
async function medianOf(rounds: number, measure: (round: number) => Promise<number>) {
  const times: number[] = [];
  for (let round = 0; round < rounds; round += 1) times.push(await measure(round));
  return median(times);
}

async function catalogFigures(): Promise<Figure[]> {
  const catalog = new ExerciseCatalogService(sdkStorage, () => SCOPE);
  const page = (search: string) =>
    catalog.page({ ...SCOPE, filter: { ...EMPTY_EXERCISE_FILTER, search }, offset: 0, limit: 50 });
  // The cache is emptied before every round; otherwise only the first would meet a cold catalogue.
  // The typed searches come later and leave the cache alone.
  const stall = await medianOf(5, () => {
    catalog.clearCache();
    return longestStall(() => page(''));
  });
  // Searches for growing beginnings of the word, as if it were being typed. For 'kreuzheben' round
  // 0 looks for 'k', round 9 for the whole word and round 10 for 'k' again, so 40 rounds cover
  // each beginning four times.
  const typed = (word: string) =>
    medianOf(40, (round) => milliseconds(() => page(word.slice(0, 1 + (round % word.length)))));
  return [
    withinFrame('a typed letter among 1,200 exercises', await typed('kreuzheben')),
    withinFrame('a letter that finds none, with hints', await typed('qqknibeuge variante 2')),
    withinStall('longest stall of a cold catalogue', stall),
  ];
}

async function progressFigures(): Promise<Figure[]> {
  const report = async () => {
    const { length } = await readProgressReport(mirrorReader, CONTRACT);
    // Guards against timing a report that found only part of the history: one entry is expected
    // for each exercise of a session, 2,500 in all.
    if (length !== ENTRIES) throw new Error(`The report has ${length} entries`);
  };
  const stall = await medianOf(5, () => longestStall(report));
  // The reader announces each of its statements here.
  let statements = 0;
  // Replaces the method on the shared storage, so it comes after the timed reports, which then run
  // without the counter.
  sdkStorage.warnIfScanning = () => {
    statements += 1;
  };
  await report();
  // Here ratio carries a plain count, not a quotient: three statements would give 3 against the
  // limit of 4.
  return [
    { name: 'statements of a report over 10,000 sets', ratio: statements, limit: 4 },
    withinStall('longest stall of that report', stall),
  ];
}

export const run = () =>
  onStandInDesktop(async (): Promise<readonly Figure[]> => {
    installHealthProtection();
    await sdkStorage.initialize();
    // The same actor as in the scope of the catalogue, bound before fill writes any row.
    sdkStorage.bindOwner(SCOPE.actorId);
    fill();
    const figures = [...(await catalogFigures()), ...(await progressFigures())];
    sdkStorage.close();
    return figures;
  });
