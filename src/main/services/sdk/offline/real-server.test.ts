/*
 * Runs the offline repositories of a `MainSdkService` against a running demo server, and checks
 * what the mirror and the server's database hold after lost responses, refused edits and
 * concurrent writes. The server is started once and shared, while each test signs in as the owner
 * and gets a new service, which is cleared afterwards. Tests edit through a repository and flush
 * its queue, with faults or direct database writes set up beforehand. Whatever a test changes on
 * the server outlives it.
 */
import { DAY_MS } from '@shared/days/civil-day';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { type DemoServer, startDemoServer } from '../../../../../demo/server';
import { TestClient } from '../../../../../demo/testing/client';
import { MirrorReader } from '../../persistence/reader/mirror-reader';
import { eachTestStore } from '../../persistence/testing/each-test-store';
import { MainSdkService } from '../main-sdk-service';
import { QuorvandelSDK } from '../quorvandel-sdk';
import { offlineDependencies } from './dependencies';

const PUSH = 'POST /api/v1/sync/batch';
const test = eachTestStore();

let server: DemoServer;
let service: MainSdkService;

beforeAll(async () => {
  server = await startDemoServer();
});
afterAll(() => server.close());

beforeEach(async () => {
  const owner = server.account('owner');
  const { token } = await TestClient.signIn(server, owner);
  service = new MainSdkService({
    ...offlineDependencies,
    store: test.store,
    language: () => 'en',
    broadcast: () => undefined,
    health: { snapshot: () => ({}), assertIntent: () => undefined },
    connect: (config) => new QuorvandelSDK({ ...config, apiBaseUrl: `${server.url}/api/v1` }),
    refreshToken: async () => false,
    hooks: { reconcileTable: (table) => void service.getOfflineRepo(table).pullFromServer() },
  });
  service.setUserId(owner.userId);
  service.setCompanyId(server.companyId);
  await service.initialize({ authToken: token, userRoles: [owner.role] });
});
afterEach(() => service.clear());

it('stores what was edited while the response to an earlier edit was lost', async () => {
  const repo = service.getOfflineRepo('client_notes');
  const user_id = server.account('client').userId;
  const { id } = await repo.create({ user_id, content: 'first' });
  await repo.flushPendingChanges();

  // The fault strikes after the server has handled the push, so 'second' is stored there while
  // this side still counts it as unsent. The next edit is then made on top of a change whose
  // outcome is unknown here.
  server.faults.next(PUSH, { after: 'cut' });
  await repo.update(String(id), { content: 'second' });
  await repo.flushPendingChanges();
  await repo.update(String(id), { content: 'third', category: 'knee' });
  await repo.flushPendingChanges();
  expect(repo.getPendingCount()).toBe(0);

  await repo.pullFromServer();
  const shown = await repo.getById(String(id));
  expect(shown).toMatchObject({ content: 'third', category: 'knee' });
  expect(server.database.get('client_notes', String(id))).toMatchObject({ content: 'third' });
});

it('merges an edit with a version that is younger by less than a millisecond', async () => {
  const repo = service.getOfflineRepo('client_notes');
  const user_id = server.account('client').userId;
  const { id } = await repo.create({ user_id, content: 'first' });
  await repo.flushPendingChanges();
  const { updated_at } = server.database.get('client_notes', String(id)) ?? {};
  // `Date.parse` keeps whole milliseconds only. With the clock held at that value, the direct
  // write below falls into the same millisecond as the version that the repository knows, so a
  // comparison by milliseconds could not tell them apart.
  const clock = vi
    .spyOn(server.database.clock, 'now')
    .mockReturnValue(Date.parse(String(updated_at)));
  server.database.write('client_notes', { id, category: 'knee' });
  clock.mockRestore();

  await repo.update(String(id), { content: 'second' });
  await repo.flushPendingChanges();
  // The edit may still wait when the flush returns, so the count is polled instead of read once.
  await vi.waitFor(() => expect(repo.getPendingCount()).toBe(0));
  const merged = { content: 'second', category: 'knee' };
  expect(server.database.get('client_notes', String(id))).toMatchObject(merged);
});

it('takes back a refused edit of a module, which only its course brings', async () => {
  const { companyId: company_id, database } = server;
  const course = database.write('kb_courses', { company_id, title: 'Sleep' });
  const module = database.write('kb_modules', {
    company_id,
    course_id: course.id,
    title: 'Basics',
  });
  const [courses, modules] = [
    service.getOfflineRepo('kb_courses'),
    service.getOfflineRepo('kb_modules'),
  ];
  // Only the courses are pulled, and the module has to arrive with them, or the update below would
  // have no row to edit.
  await courses.pullFromServer();

  server.mutations.next('kb_modules', { code: 'validation_error', message: 'Too long' });
  await modules.update(String(module.id), { title: 'Basics and more' });
  await modules.flushPendingChanges();
  // The refusal starts a download through the `reconcileTable` hook, which nobody awaits, so the
  // old title shows up some time after the flush.
  await expect.poll(() => modules.getById(String(module.id))).toMatchObject({ title: 'Basics' });
});

it('keeps showing a row whose edit is refused while the server still holds the row back', async () => {
  const repo = service.getOfflineRepo('client_notes');
  const user_id = server.account('client').userId;
  const { id } = await repo.create({ user_id, content: 'Just written' });
  await repo.flushPendingChanges();

  // Holds rows back from pulls until they are 15 seconds old, so the note just written is missing
  // from the pull that follows the refusal.
  server.pulls.watermarkMs = 15_000;
  // The server is shared, so the delay has to be reset even when an expectation fails.
  onTestFinished(() => {
    server.pulls.watermarkMs = 0;
  });
  server.mutations.next('client_notes', { code: 'validation_error', message: 'Too long' });
  await repo.update(String(id), { content: 'Refused' });
  await repo.flushPendingChanges();
  await repo.pullFromServer();
  // Only presence is checked here: the refused row stays in the mirror, but the server's text
  // can't arrive before the delay is lifted.
  expect(await repo.getById(String(id))).not.toBeNull();

  // Seconds later.
  server.pulls.watermarkMs = 0;
  await repo.pullFromServer();
  expect(await repo.getById(String(id))).toMatchObject({ content: 'Just written' });
});

it('keeps the dose that a client was asked for until today, and sends nobody a copy of it', async () => {
  const { database } = server;
  const user_id = server.account('client').userId;
  // Three days back, so that the dose of 1 has a past before today's edit to 2.
  const created_at = new Date(Date.now() - 3 * DAY_MS).toISOString();
  const plan = database.write('supplement_plans', { user_id, status: 'active' });
  const item = { plan_id: plan.id, user_id, name: 'Vitamin D', amount: 1, created_at };
  const { id } = database.write('supplement_plan_items', item);
  const repo = service.getOfflineRepo('supplement_plan_items');
  await repo.pullFromServer();
  await repo.update(String(id), { amount: 2 });
  await repo.flushPendingChanges();
  const ofPlan = { plan_id: String(plan.id) };
  // One row with the same id means that the edit changed the item in place and that the past dose
  // was not pushed as a second item.
  expect(database.find('supplement_plan_items', (row) => row.plan_id === plan.id)).toMatchObject([
    { id, amount: 2 },
  ]);

  const reader = new MirrorReader(test.store);
  const seen = (withPast: boolean) =>
    reader
      .rows('supplement_plan_items', { where: ofPlan, withPast })
      .map(({ amount }) => Number(amount))
      .sort();
  // The current view shows just the new dose, while the view with the past also has the 1 that the
  // edit replaced.
  expect([seen(false), seen(true)]).toEqual([[2], [1, 2]]);
});
