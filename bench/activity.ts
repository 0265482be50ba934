/** The cockpit's read models for a client with three years of history, among a million measurements. */
import { clientFrame } from '@main/services/activity/client-frame';
import { buildFeedPage } from '@main/services/activity/feed/feed-page';
import { buildComparisonRail } from '@main/services/activity/rails/comparison-rail';
import { buildPeriodGroups } from '@main/services/activity/rails/period-groups';
import { sessionRecordsService } from '@main/services/activity/session-records-service';
import { installHealthProtection } from '@main/services/persistence/health/install';
import { mirrorReader } from '@main/services/persistence/reader/mirror-reader';
import { sdkStorage } from '@main/services/persistence/sdk-storage';
import { MEAL_TYPES } from '@shared/nutrition/meal-types';
import { type Figure, withinScreen, withinStall } from './measuring/figure';
import { onStandInDesktop } from './measuring/on-stand-in-desktop';
import { instant, list, uuid } from './measuring/sample-values';
import { longestStall, median, milliseconds } from './measuring/times';

/**
 * Three years of 365 days; every date in the sample falls between minute 0 and minute 1,576,800 of
 * that span.
 */
const DAYS = 1095;
const BATCH = 20_000;
const [CLIENT, CONTRACT, PLAN] = [uuid(20, 0), uuid(21, 0), uuid(22, 0)];
const TYPED = ['body_weight', 'body_fat_pct', 'waist_circumference'];

/** The n-th of so many instants, spread over the three years. */
const spread = (n: number, count: number) => instant(Math.floor((n / count) * DAYS * 1440));
/**
 * Cuts an instant down to its first ten characters, the date part of an ISO string, for columns
 * that hold a day without a time.
 */
const dayOf = (n: number, count: number) => spread(n, count).slice(0, 10);

/**
 * Builds rows from shared defaults and then spreads the table's own fields over them, so a row may
 * replace a default, as the metric entries do with `user_id`. The `kind` becomes the first part of
 * each id, and child tables refer to their parents by rebuilding that id. Changing a kind in one
 * place therefore breaks the references: sessions are kind 3, and their exercises point to
 * `uuid(3, ...)`.
 */
function store(table: string, count: number, row: (n: number) => object, kind: number): void {
  const whole = (n: number) => ({
    id: uuid(kind, n),
    user_id: CLIENT,
    updated_at: instant(n),
    ...row(n),
  });
  // Rows are created a batch at a time, so the million measurements never exist as one array: they
  // take 50 calls of 20,000. `first + n` keeps the numbering running across batches, and
  // `Math.min` shortens the last one.
  for (let first = 0; first < count; first += BATCH) {
    sdkStorage.storeRows(
      table,
      list(Math.min(BATCH, count - first), (n) => whole(first + n)),
    );
  }
}

function fill(): void {
  const ofContract = { client_contract_id: CONTRACT, is_template: false, start_date: dayOf(0, 1) };
  store('profiles', 1, () => ({ timezone: 'Europe/Berlin' }), 20);
  store('workout_plans', 1, () => ({ ...ofContract, published_at: instant(0) }), 22);
  store(
    'workouts',
    1,
    () => ({ workout_plan_id: PLAN, rrule: 'FREQ=WEEKLY;BYDAY=MO,TU,TH,SA' }),
    1,
  );
  store('nutrition_plans', 1, () => ({ ...ofContract, data: { calories: 2300 } }), 2);
  store(
    'workout_sessions',
    600,
    (n) => ({ client_contract_id: CONTRACT, status: 'completed', started_at: spread(n, 600) }),
    3,
  );
  // Five exercises per session, drawn from 20 in rotation: n = 7 is exercise 7 of session 1.
  // Session 4 starts at n = 20 and so repeats the exercises of session 0, which gives every
  // exercise a history to compare with.
  store(
    'workout_session_exercises',
    3000,
    (n) => ({
      workout_session_id: uuid(3, Math.floor(n / 5)),
      exercise_id: uuid(4, n % 20),
      exercise_snapshot: { name: `Exercise ${n % 20}` },
    }),
    5,
  );
  // The weight climbs steadily from 40 kg to about 77.5 kg, so later sessions lift more than
  // earlier ones and there are personal records to find. `figures` refuses to go on without them.
  store(
    'workout_session_sets',
    15_000,
    (n) => ({
      workout_session_exercise_id: uuid(5, Math.floor(n / 5)),
      status: 'completed',
      actual_reps: 5 + (n % 6),
      actual_weight_kg: 40 + n / 400,
    }),
    6,
  );
  store(
    'nutrition_entries',
    15_000,
    (n) => ({ entry_date: dayOf(n, 15_000), meal_type: MEAL_TYPES[n % 4], calories: 170 }),
    7,
  );
  store('supplement_plans', 1, () => ({ status: 'active', start_date: dayOf(0, 1) }), 8);
  store('supplement_plan_items', 3, () => ({ plan_id: uuid(8, 0), rrule_string: 'FREQ=DAILY' }), 9);
  // Three completions a day, with the items taking turns: n = 4 belongs to item 1 and falls a day
  // and a third after the start.
  store(
    'supplement_completions',
    3 * DAYS,
    (n) => ({
      plan_item_id: uuid(9, n % 3),
      scheduled_date: dayOf(n, 3 * DAYS),
      status: 'COMPLETED',
    }),
    10,
  );
  store(
    'habit_completions',
    2 * DAYS,
    (n) => ({ status: 'completed', completed_at: spread(n, 2 * DAYS) }),
    11,
  );
  // Fifty clients, of whose readings every seventh was typed.
  store(
    'metric_entries',
    1_000_000,
    (n) => ({
      user_id: uuid(20, n % 50),
      measured_at: spread(n, 1_000_000),
      value_number: 70 + (n % 9),
      ...(n % 7
        ? { metric_key: 'steps', source_type: 'device' }
        : { metric_key: TYPED[n % 3], source_type: 'manual' }),
    }),
    12,
  );
}

/**
 * Takes the median of nine rounds, so up to four slow ones cannot move the figure beyond the other
 * rounds. `measure` returns milliseconds, either the whole duration of synchronous work, which
 * blocks the loop from start to end, or a stall observed during asynchronous work.
 */
async function blocking(name: string, measure: () => Promise<number>): Promise<Figure> {
  const times: number[] = [];
  for (let round = 0; round < 9; round += 1) times.push(await measure());
  return withinStall(name, median(times));
}

async function figures(): Promise<Figure[]> {
  // The clock handed to the frame is the end of the generated span, not today, so a period of 90
  // days looks back over days that have rows.
  const client = clientFrame(mirrorReader, CLIENT, Date.parse(spread(1, 1)));
  const records = await sessionRecordsService.sessionPersonalRecords(CLIENT);
  let cursor: string | null = null;
  // Nineteen pages are walked, each from the cursor of the one before, so the cursor left over
  // opens the twentieth.
  for (let page = 1; page < 20; page += 1)
    cursor = buildFeedPage(client, { cursor }, records).nextCursor;
  // Without a cursor or records the timings below would describe nearly empty work, so the run
  // stops here.
  if (!cursor || records.size === 0) throw new Error('The client has too little history');
  const args = { clientContractId: CONTRACT, period: { type: 'rolling', days: 90 } } as const;
  const timed = (name: string, work: () => unknown) => blocking(name, () => milliseconds(work));
  const cold: number[] = [];
  for (let round = 0; round < 5; round += 1) {
    // Cleared in each of the five rounds; otherwise only the first would have to read the records.
    // The time then covers both that read and the page built from it.
    sessionRecordsService.clearCache();
    const start = performance.now();
    buildFeedPage(client, {}, await sessionRecordsService.sessionPersonalRecords(CLIENT));
    cold.push(performance.now() - start);
  }
  return [
    await timed('first page of a three-year feed', () => buildFeedPage(client, {}, records)),
    await timed('its twentieth page', () => buildFeedPage(client, { cursor }, records)),
    await timed('comparison rail over 90 days', () => buildComparisonRail(client, args, records)),
    await timed('its period groups', () => buildPeriodGroups(client, args, records)),
    withinScreen('the first page with its records still unread', median(cold)),
    await blocking('longest stall of records over 15,000 sets', () => {
      // Clearing belongs inside the measured function because `blocking` calls it nine times, and
      // every round has to compute the records anew.
      sessionRecordsService.clearCache();
      return longestStall(() => sessionRecordsService.sessionPersonalRecords(CLIENT));
    }),
  ];
}

export const run = () =>
  onStandInDesktop(async (): Promise<readonly Figure[]> => {
    installHealthProtection();
    await sdkStorage.initialize();
    // The owner's id differs from `CLIENT`, so the mirror belongs to somebody looking at the
    // client's data rather than to the client. Binding comes before `fill`, which stores the rows.
    sdkStorage.bindOwner(uuid(23, 0));
    fill();
    const measured = await figures();
    sdkStorage.close();
    return measured;
  });
