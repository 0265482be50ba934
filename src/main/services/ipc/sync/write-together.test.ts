/*
 * Checks that a group of writes is all or nothing: a valid new plan is sent beside a write that
 * must fail, and the plan may then be found neither in storage, nor in the outbox, nor among the
 * announced changes.
 */
import { type RunningMain, runMain } from '@main/testing/running-main';
import { testId } from '@main/testing/test-id';
import { afterAll, beforeAll, expect, it } from 'vitest';

let app: RunningMain;

beforeAll(async () => {
  app = await runMain();
  await app.signIn('trainer');
});
afterAll(() => app.release());

/**
 * GONE is not created anywhere, so updating or deleting it gives 404.
 */
const [PLAN, GONE] = [testId(901), testId(902)];
const plan = { entity: 'workoutPlans', operation: 'create', id: PLAN, fields: { name: 'Plan' } };
const onGone = { entity: 'workouts', id: GONE, fields: {} };

it.each([
  ['a row that is gone', { ...onGone, operation: 'update' }, 404],
  ['the deletion of such a row', { ...onGone, operation: 'delete' }, 404],
  ['what pages may not write', { ...onGone, entity: 'chatMessages', operation: 'create' }, 400],
])('stores, sends and announces nothing beside %s', async (_, other, status) => {
  const { sdkStorage } = await import('../../persistence/sdk-storage');
  const { storedOutbox } = await import('../../sdk/offline/queues/stored-outbox');
  const { page } = await app.shown('window');
  // Counted beforehand, since only the difference matters.
  const announced = page.received('sync:changes:workout_plans').length;
  // The valid plan comes first, so writing one by one would already have stored it.
  expect(await app.ask('sync:write', [plan, other])).toMatchObject({ success: false, status });
  expect(sdkStorage.getRawRowById('workout_plans', PLAN)).toBeNull();
  expect(storedOutbox.isPending('workout_plans', PLAN)).toBe(false);
  expect(page.received('sync:changes:workout_plans')).toHaveLength(announced);
});
