/*
 * Checks the insight routes over HTTP as a signed-in trainer, against one demo server that all
 * tests share. Some tests write straight to its database and then ask again, which shows that the
 * figures follow the rows. Those writes are not undone, so later tests see them and a new test
 * should not count on untouched data.
 */
import { compareText } from '@shared/core/compare-text';
import { sum } from '@shared/core/numbers';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { z } from 'zod';
import { type DemoServer, startDemoServer } from '../server';
import { TestClient } from '../testing/client';

let server: DemoServer;
let trainer: TestClient;

beforeAll(async () => {
  server = await startDemoServer({ size: 'company' });
  trainer = await TestClient.signIn(server, server.account('trainer'));
});
afterAll(() => server.close());

/**
 * Matches the beginning of the full name and takes the first hit. Without a match the id is
 * undefined.
 */
const idOf = (name: string) =>
  server.database.find('profiles', ({ full_name }) => String(full_name).startsWith(name))[0]?.id;

const ask = (clientId: unknown, name: string, days = 28) =>
  trainer.get(`/api/v2/staff/clients/${clientId}/insights/${name}?period=rolling&days=${days}`);

test('the figures follow the period, whose running day is not graded', async () => {
  for (const weeks of [1, 4]) {
    // The extra day is the running one, which is not graded. 8 days leave 7, so each weekday
    // occurs once, and 29 leave 28, so each occurs four times.
    const { body } = await ask(idOf('Aylin'), 'nutrition', 7 * weeks + 1);
    expect(body).toMatchObject({ weekday: { cells: Array(7).fill({ total_days: weeks }) } });
  }
  expect((await ask(idOf('Aylin'), 'training', 0)).status).toBe(400);
});

test('days logged by their calories alone say nothing about protein', async () => {
  const { body } = await ask(idOf('Wojciech'), 'nutrition');
  // Calories still have a rate, while protein has no basis at all. Counting the unknown protein as
  // 0 would give it basis days.
  expect(body).toMatchObject({
    weekday: { calories_hit_rate_pct: expect.any(Number), protein_basis_days: 0 },
  });
});

test('sets are counted under the muscle groups that the pages can name', async () => {
  const { muscle_volume } = (await ask(idOf('Aylin'), 'training')).body;
  expect(muscle_volume).toContainEqual(expect.objectContaining({ group_id: 'legs' }));
});

test('another training keeps the day, but is not the workout that was planned for it', async () => {
  const payload = z.object({
    skips: z.object({
      total_completed: z.number(),
      by_plan_day: z.array(z.object({ completed: z.number() })),
    }),
  });
  const done = async () => {
    const { skips } = payload.parse((await ask(idOf('Aylin'), 'training')).body);
    return [skips.total_completed, sum(skips.by_plan_day.map(({ completed }) => completed))];
  };
  const [days = 0, workouts = 0] = await done();
  const clientId = idOf('Aylin');
  // The latest completed session is taken, as it is the likeliest to lie in the 28 days asked for.
  // An older one could leave both counts unchanged.
  const session = server.database
    .find('workout_sessions', (row) => row.user_id === clientId && row.status === 'completed')
    .sort((a, b) => compareText(String(a.started_at), String(b.started_at)))
    .at(-1);
  server.database.write('workout_sessions', { id: session?.id, workout_id: null });
  // The day still counts as trained, but one planned workout fewer is completed.
  expect(await done()).toEqual([days, workouts - 1]);
});

test('a client of another trainer is refused', async () => {
  const { userId } = server.account('trainer');
  const [other] = server.database
    .find('client_trainer_assignments', (row) => row.trainer_id !== userId)
    .reverse();
  const clientId = server.database.get('client_contracts', other?.client_contract_id)?.client_id;
  // Makes sure that a real client was found, so the refusal below is not about an undefined id.
  expect(clientId).toBeDefined();
  expect((await ask(clientId, 'recovery')).status).toBe(403);
});

test('withdrawn categories leave the payloads, and only those', async () => {
  const clientId = idOf('Felix');
  // Only two categories are revoked. Sleep is left alone, which is why the sleep debt must still
  // be present below.
  const revoked = server.database.find(
    'health_data_consent',
    (row) => row.user_id === clientId && (row.category === 'vitals' || row.category === 'body'),
  );
  for (const { id } of revoked)
    server.database.write('health_data_consent', { id, revoked_at: server.clock.stamp() });

  const body = async (name: string) => (await ask(clientId, name)).body;
  // The series is null rather than [] because the routes replace empty lists.
  expect(await body('recovery')).toMatchObject({
    withheld: true,
    missing_consent: ['vitals'],
    today: null,
    series: null,
    wearable: { withheld: true },
    sleep: { debt: { present: true } },
  });
  expect(await body('nutrition')).not.toHaveProperty('weight');
  expect(await body('fitness-age')).toMatchObject({ withheld: true, available: false });
  // Only the pairs are searched, since the withheld target is still named in the list of targets.
  expect(JSON.stringify((await body('behaviour')).pairs)).not.toContain('recovery_score');
  const summary = await body('summary');
  expect(summary.correlations_withheld).toBe(true);
  expect(JSON.stringify(summary)).not.toContain('hrv');
});
