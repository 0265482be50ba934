/*
 * Checks that work put aside by a forced sign-out is restored without a person's own edits being
 * taken for somebody else's. An exercise is edited and its plan deleted offline, the sign-out
 * follows, and the restored changes must then reach the server.
 */
import { expect, it, vi } from 'vitest';
import { sdkStorage } from '../persistence/sdk-storage';
import { mainSdkService } from '../sdk/main-sdk-service';
import { eachDevice, USER } from '../sdk/offline/testing/each-device';
import { restoreKeptOutbox } from './kept-outbox-restore';

const test = eachDevice();

it('asks nobody whether to delete a plan after a sign-out because of their own edits of it', async () => {
  const tables = ['workout_exercises', 'workouts', 'workout_plans'];
  const syncAll = async () => {
    for (const table of tables) await test.time.finish(test.repo(table).sync());
  };
  const { id: workout_plan_id } = await test.repo('workout_plans').create({ name: 'Base' });
  const { id: workout_id } = await test.repo('workouts').create({ workout_plan_id });
  const { id } = await test.repo('workout_exercises').create({ workout_id });
  await test.time.pass(5000);
  await syncAll();
  test.device.network.online = false;
  await test.time.pass(60_000);
  await test.repo('workout_exercises').update(String(id), { notes: 'Slowly' });
  await test.repo('workout_plans').delete(String(workout_plan_id));
  test.device.forceSignOut();
  test.device.network.online = true;
  await test.time.finish(test.device.start());
  await syncAll();

  // `restoreKeptOutbox` works on shared singletons, so their methods are redirected to the store
  // and repositories of the test device. The drain does nothing here; `syncAll` and the passing
  // time do the rest.
  const { store } = test;
  vi.spyOn(sdkStorage, 'takeKeptOutbox').mockImplementation((user) => store.takeKeptOutbox(user));
  vi.spyOn(sdkStorage, 'releaseKeptRows').mockImplementation((rows) => store.releaseKeptRows(rows));
  vi.spyOn(mainSdkService, 'getOfflineRepo').mockImplementation((table) => test.repo(table));
  vi.spyOn(mainSdkService, 'drainOutbox').mockResolvedValue({ attempted: [] });
  // Two changes: the edited notes and the deleted plan.
  expect(restoreKeptOutbox(USER)).toMatchObject({ changes: 2 });
  await syncAll();
  await test.time.pass(60_000);
  expect(test.server.liveRows('workout_plans')).toEqual([]);
  // An entry here would mean that the deletion was parked instead of carried out.
  expect(test.device.ledger).toEqual([]);
});
