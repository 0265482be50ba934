/*
 * Plays the part of a model that drafts a nutrition or workout plan. Each plan first searches the
 * catalogue for fixed foods or exercises, then builds a payload from the references found, and
 * ends in the shared step that prepares the proposal and asks for its approval. The generators
 * delegate with yield*, so whoever drives the outer one sees every round of tool calls in turn.
 */
import { asRecord, type UnknownRecord } from '@shared/core/guards';
import { todayInZone } from '@shared/days/client-day';
import { itemsOf } from './answer-question';
import { markdownTable, type Say, type Script, type ToolCall } from './script';

/** The first hit of each search. */
function* search(kind: string, queries: readonly string[]) {
  // All searches go out in one round, and their results must come back in the same order, as the
  // callers match them by index.
  const calls = queries.map((query): ToolCall => ['qv_search_catalog', { kind, query, limit: 1 }]);
  const pages: readonly UnknownRecord[] = yield calls;
  return pages.map((page) => {
    // The defaults cover a search without a hit: the entry stays, with no reference and empty
    // fields, and the indexes after it do not shift.
    const [{ record_ref: ref, fields } = {}] = itemsOf(page);
    return { ref, fields: asRecord(fields) };
  });
}

function* propose(tool: string, payload: { name: string }, summary: string, say: Say): Script {
  const rationale = say(
    'A simple starting point, as requested in the chat.',
    'Ein einfacher Einstieg, wie im Chat gewünscht.',
  );
  // This takes two rounds, because the request to apply needs the id and revision that preparing
  // returns.
  const [{ proposal_id, revision } = {}] = yield [[tool, { payload, rationale }]];
  yield [['qv_request_apply', { proposal_id, revision }]];
  const closing = say(
    '**Nothing is saved yet.** The proposal waits for your approval on the AI page.',
    '**Noch ist nichts gespeichert.** Der Vorschlag wartet auf der KI-Seite auf deine Freigabe.',
  );
  return [`### ${payload.name}`, summary, closing].join('\n\n');
}

export function* proposeNutritionPlan(say: Say): Script {
  // The search words are the same in both languages; only the names of the meals are translated.
  const menu = [
    { name: say('Breakfast', 'Frühstück'), query: 'Haferflocken', quantity: 120 },
    { name: say('Lunch', 'Mittagessen'), query: 'Hähnchenbrust', quantity: 250 },
    { name: say('Dinner', 'Abendessen'), query: 'Lachs', quantity: 200 },
  ];
  const foods = yield* search(
    'food',
    menu.map(({ query }) => query),
  );
  const meals = menu.map(({ name, quantity }, index) => ({
    id: `meal-${index}`,
    name,
    foods: [{ id: `food-${index}`, food_ref: foods[index]?.ref, quantity, unit: 'g' }],
  }));
  // Energy is given per 100 g, so 120 g of a food with 370 kcal come to 370 × 120 / 100 = 444
  // kcal.
  const rows = menu.map(({ quantity }, index) => {
    const { name, energy_kcal } = foods[index]?.fields ?? {};
    return [name, quantity, Math.round((Number(energy_kcal) * quantity) / 100)];
  });
  const payload = {
    name: say('Three meals to build on', 'Drei Mahlzeiten als Grundlage'),
    is_active: false,
    data: { type: 'single-day', meals },
  };
  const summary = markdownTable([say('Food', 'Lebensmittel'), 'g', 'kcal'], rows);
  return yield* propose('qv_prepare_nutrition_plan', payload, summary, say);
}

export function* proposeWorkoutPlan(say: Say): Script {
  const exercises = yield* search('exercise', ['Back squat', 'Bench press', 'Barbell row']);
  // The summary below writes these out as a fixed "3 × 10", so the two have to change together.
  const sets = [{ reps: 10 }, { reps: 10 }, { reps: 10 }];
  const entries = exercises.map(({ ref }) => ({ exercise_ref: ref, prescription: { sets } }));
  const payload = {
    name: say('Full-body basics', 'Ganzkörper-Grundlagen'),
    start_date: todayInZone('Europe/Berlin'),
    sessions: [{ name: say('Full body', 'Ganzkörper'), entries }],
  };
  const summary = markdownTable(
    [say('Exercise', 'Übung'), say('Sets', 'Sätze')],
    exercises.map(({ fields }) => [fields.name, '3 × 10']),
  );
  return yield* propose('qv_prepare_workout_plan', payload, summary, say);
}
