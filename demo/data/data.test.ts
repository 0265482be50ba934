/*
 * Fills one in-memory demo of size 'company' and holds its rows against the rules of the app
 * itself. Some tests check rows singly, by their columns and links; others recompute a stored or
 * counted figure with the shared code and compare. The server starts once before the tests and
 * closes after them. The tests only read from it, so their order doesn't matter. One test starts a
 * second demo to compare the two.
 */
import { computeSupplementAdherence } from '@shared/analytics/adherence';
import { windowFromRange } from '@shared/analytics/adherence-window';
import { groupBy } from '@shared/core/group-by';
import { textOrNull } from '@shared/core/guards';
import { addDays, ymdUtc } from '@shared/days/civil-day';
import { nutritionBandSide } from '@shared/nutrition/nutrition-band';
import { resolveDailyTargets } from '@shared/nutrition/plan-data';
import { readTemplateMacros } from '@shared/nutrition/template-data';
import { supplements } from '@shared/sdk/schema/catalogue/supplements';
import { parentLinksFor } from '@shared/sdk/schema/references';
import { isTableName, type TableName, tableNames } from '@shared/sdk/schema/tables';
import { doseOutcome } from '@shared/supplements/dose-slots';
import { toSessionSetView } from '@shared/training/session-views';
import { calculateTotalVolume } from '@shared/training/session-volume';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type DemoServer, startDemoServer } from '../server';
import { checkColumns } from '../sync/column-check';
import { MutationRefusal } from '../sync/mutation';
import type { Row } from '../tables/stored-table';

let server: DemoServer;
beforeAll(async () => {
  // The size has to be one with content: 'new' and 'small' leave out plans, chats and sessions, on
  // which several tests insist.
  server = await startDemoServer({ size: 'company' });
});
afterAll(() => server.close());

test('every row of the demo would pass as a write of its own', () => {
  // A set, because one mistake in the data usually repeats in many rows; each message is then
  // reported once.
  const faults = new Set<string>();
  for (const table of tableNames) {
    for (const row of server.database.table(table).rows()) {
      try {
        checkColumns(table, row, true);
      } catch (failure) {
        // Only refusals are collected as faults. Anything else is a crash in the check itself and
        // ends the test at once.
        if (!(failure instanceof MutationRefusal)) throw failure;
        faults.add(failure.message);
      }
      for (const { column, table: parent } of parentLinksFor(table)) {
        const key = row[column] ?? null;
        // An empty link is allowed here, and a parent that isn't one of the known tables can't be
        // looked up. What remains is a key without a row.
        if (key === null || !isTableName(parent) || server.database.get(parent, key)) continue;
        faults.add(`${table}.${column} leads nowhere`);
      }
    }
  }
  expect([...faults]).toEqual([]);
});

test('the calories of nutrition plans and templates are what their macros add up to', () => {
  const { database } = server;
  const all = [
    ...database.find('nutrition_plans').map(({ data }) => resolveDailyTargets(data)),
    ...database.find('nutrition_templates').map(({ data }) => readTemplateMacros(data)),
  ];
  // Without this the loop would pass on two empty tables.
  expect(all).not.toEqual([]);
  for (const targets of all) {
    const { calories = 0, protein_g = 0, carbs_g = 0, fat_g = 0 } = targets ?? {};
    // Protein and carbohydrates count 4 kcal per gram, fat 9: 150 g, 200 g and 70 g give 4 * 350 +
    // 630 = 2030. Comparing by band rather than by equality leaves room for rounded macros.
    expect(nutritionBandSide(4 * (protein_g + carbs_g) + 9 * fat_g, calories)).toBe('within');
  }
});

test('the demo holds what its screens need', () => {
  const { database } = server;
  // Taken from the server's clock, not the machine's. Days in the form YYYY-MM-DD sort as text, so
  // plain < and >= compare dates below.
  const today = new Date(server.clock.now()).toISOString().slice(0, 10);
  const soon = new Date(server.clock.now() + 30 * 86_400_000).toISOString().slice(0, 10);
  const ends = ({ end_date }: Row) => String(end_date);
  // One newcomer has neither a trainer nor any data yet.
  const contracts = database.find('client_contracts', ({ contract_number }) =>
    Boolean(contract_number),
  );
  const ofStatus = (status: string) => contracts.filter((row) => row.status === status);
  // Equals the number of clients in SIZES.company and has to change with it.
  expect(contracts).toHaveLength(60);
  expect(ofStatus('pending').length).toBeGreaterThan(2);
  expect(ofStatus('inactive').every((row) => ends(row) < today)).toBe(true);
  // The last day still belongs to a contract: one that ends today counts as active, and only from
  // tomorrow as ended.
  expect(ofStatus('active').every((row) => ends(row) >= today)).toBe(true);
  expect(ofStatus('active').some((row) => ends(row) < soon)).toBe(true);
});

test('the demo data are consistent', () => {
  const { database } = server;
  const people = database.find('profiles');
  expect(new Set(people.map(({ full_name }) => full_name)).size).toBe(people.length);
  // Contracts from addEarlierContracts state no number, so the filter leaves these archived ones
  // out.
  const coached = database.find('client_contracts', (row) => Boolean(row.contract_number));
  for (const { client_id, start_date, end_date, id } of coached) {
    const profile = database.get('profiles', client_id);
    // Weight in kg over height in metres squared: 80 kg at 180 cm is about 24.7. Accepted is what
    // lies between 19.5 and 32.5; a missing profile gives NaN, which fails too.
    const bodyMass = Number(profile?.weight_kg) / (Number(profile?.height_cm) / 100) ** 2;
    expect(Math.abs(bodyMass - 26)).toBeLessThan(6.5);
    const trainers = database.find(
      'client_trainer_assignments',
      (a) => a.client_contract_id === id,
    );
    expect(trainers).toHaveLength(1);
    for (const { created_at } of database.find('client_notes', (n) => n.user_id === client_id)) {
      // A timestamp is longer than the bare day it begins with and so sorts after it. That suits
      // the start, but on the last day it would exceed end_date, hence the cut to ten characters
      // there.
      expect(String(created_at) >= String(start_date)).toBe(true);
      expect(String(created_at).slice(0, 10) <= String(end_date)).toBe(true);
    }
  }
  for (const chat of database.find('chat_conversations')) {
    const sent = database.find('chat_messages', (message) => message.conversation_id === chat.id);
    const times = sent.map(({ created_at }) => String(created_at));
    // Fails both on messages out of order and on two at the same instant, since the right side is
    // sorted and free of duplicates.
    expect(times).toEqual([...new Set(times)].sort());
    expect(chat.last_message_at).toBe(times.at(-1));
  }
});

test('two demos tell the same story under ids of their own', async () => {
  const other = await startDemoServer({ size: 'company' });
  // The rows are still read after closing, so the comparison relies on the database outliving its
  // server.
  await other.close();
  // Picks columns that hold no ids. A table without one of them yields undefined on both sides,
  // and the order of rows counts as well.
  const story = ({ database }: DemoServer) =>
    (['profiles', 'workout_session_sets', 'metric_entries', 'chat_messages'] as const).map(
      (table) =>
        database
          .find(table)
          .map((row) => [row.full_name, row.volume_kg, row.value_number, row.content]),
    );
  expect(story(other)).toEqual(story(server));
  expect(other.companyId).not.toBe(server.companyId);
});

test('every dose that was taken is one that the schedule holds', () => {
  const rows = (table: TableName) =>
    server.database
      .find(table)
      .map((row) => ({ ...row, id: String(row.id), status: textOrNull(row.status) }));
  const completions = rows('supplement_completions');
  // The day on which the data were laid out, which a clock that has moved on would miss.
  const today = ymdUtc(server.seededAt);
  const schedules = {
    plans: rows('supplement_plans').map((plan) => ({
      ...plan,
      status: supplements.supplement_plans.words.status.find((status) => status === plan.status),
    })),
    items: rows('supplement_plan_items'),
    completions,
    timeZone: 'UTC',
  };
  const { taken } = computeSupplementAdherence(
    schedules,
    windowFromRange(addDays(today, -365), today),
  );
  // A dose taken outside the schedule is in the plain count on the right but not in the adherence,
  // so the two differ.
  expect(taken).toBe(completions.filter(({ status }) => doseOutcome(status) === 'taken').length);
});

test("a session's stored volume is what its sets add up to", () => {
  const { database } = server;
  const entriesOf = groupBy(
    database.find('workout_session_exercises'),
    (row) => row.workout_session_id,
  );
  const setsOf = groupBy(
    database.find('workout_session_sets'),
    (row) => row.workout_session_exercise_id,
  );
  const completed = database.find('workout_sessions', ({ status }) => status === 'completed');
  const wrong = completed.flatMap(({ id, total_volume_kg: stored }) => {
    // Sessions without entries and entries without sets both come out as an empty list.
    const sets = entriesOf.get(id)?.flatMap((entry) => setsOf.get(entry.id) ?? []) ?? [];
    const computed = calculateTotalVolume(
      sets.map((set) => toSessionSetView({ ...set, id: String(set.id) })),
    );
    // Sessions without sets are passed over. The tolerance of 0.01 kg absorbs rounding, and a
    // stored null counts as 0.
    return sets.length > 0 && Math.abs(Number(stored ?? 0) - computed) > 0.01
      ? [{ id, stored, computed }]
      : [];
  });
  expect(setsOf.size).toBeGreaterThan(0);
  expect(wrong).toEqual([]);
});
