/*
 * Fills one table's queue with 520 offline creates, then checks that `StoredOutbox` lists, finds
 * and rewrites them in the order of their creation.
 */
import { expect, it } from 'vitest';
import { eachDevice } from '../testing/each-device';
import { StoredOutbox } from './stored-outbox';

const on = eachDevice();

it('reads and rewrites a queue that is spread over several rows', async () => {
  on.device.network.online = false;
  const ids: string[] = [];
  // At ten changes a row, 520 creates fill 52 stored rows. Sorted as text, `tasks#10` would come
  // before `tasks#2`, which the check of the order would catch.
  for (let n = 0; n < 520; n += 1) {
    ids.push(String((await on.repo('tasks').create({ title: `Task ${n}` })).id));
  }
  await on.repo('task_comments').create({ content: 'Of another table' });
  const outbox = new StoredOutbox(on.store);
  const last = String(ids.at(-1));

  expect(outbox.tables().toSorted()).toEqual(['task_comments', 'tasks']);
  expect(outbox.changesOf('tasks').map(({ id }) => id)).toEqual(ids);
  expect([outbox.isPending('tasks', last), outbox.isPending('task_comments', last)]).toEqual([
    true,
    false,
  ]);

  const at = '2030-01-01T00:00:00.000Z';
  expect(outbox.rewrite('tasks', (change) => change, at)).toBe(false);
  expect(outbox.rewrite('tasks', (c) => (c.id === last ? { ...c, timestamp: at } : c), at)).toBe(
    true,
  );
  // The rewrite touched only the stored rows, so the repository has to reload its copy.
  on.repo('tasks').loadPendingChanges();
  expect(on.repo('tasks').getPendingCount()).toBe(520);
  expect(outbox.changesOf('tasks').filter(({ timestamp }) => timestamp === at)).toMatchObject([
    { id: last },
  ]);
});
