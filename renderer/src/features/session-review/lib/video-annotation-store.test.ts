/*
 * Runs real annotation stores against an in-memory server to check that marks survive offline
 * spells, refusals and a second window. Two stores opened on the same storage and key stand for
 * two windows of one account. Changes go to the outbox first, a sync pass sends them and then
 * lists the server's marks, and the snapshot shows the outcome. Nothing here passes storage
 * changes between windows, so a test calls reload where one store must notice the other's write.
 */
import type { VideoAnnotation } from '@shared/media/video-annotation';
import { beforeEach, expect, it, vi } from 'vitest';
import { type AnnotationTransport, VideoAnnotationStore } from './video-annotation-store';
import { markOfDraft } from './video-marks';

const comment = (text: string) => markOfDraft({ type: 'comment', text, timestampMs: 0 }, 'clip');
/**
 * Has the shape the store reads from a failure: a status, and a reason in the details. A plain
 * Error has no status, so the store keeps the change and tries again.
 */
const refusal = (status: number, reason?: string) =>
  Object.assign(new Error('Refused'), { status, details: { reason } });
const textsOf = (store: VideoAnnotationStore) =>
  store.getSnapshot().annotations.map(({ text }) => text);

function setUp() {
  const saved = new Map<string, VideoAnnotation>();
  const server = {
    list: vi.fn(async () => [...saved.values()]),
    put: vi.fn<AnnotationTransport['put']>(async (mark) => {
      // A second put of a known id is refused, as when two windows send the same mark. The store
      // must then find the saved mark in the list.
      if (saved.has(mark.id)) throw refusal(409, 'annotation_changed');
      saved.set(mark.id, { ...mark, revision: 1 });
      return { ...mark, revision: 1 };
    }),
    remove: async (id: string) => saved.delete(id),
  };
  const open = async (stored: Pick<Storage, 'getItem' | 'setItem'> = localStorage) => {
    const storage = {
      getItem: (key: string) => stored.getItem(key),
      setItem: (key: string, value: string) => stored.setItem(key, value),
      saved: async () => {},
    };
    const store = new VideoAnnotationStore('key', storage, server);
    // Resolves even if the list fails, because sync swallows errors. It also makes the first list
    // request, which the poll counts include.
    await store.start();
    return store;
  };
  return { saved, server, open };
}

beforeEach(() => localStorage.clear());

it("keeps two windows' offline marks, and saves each once although both send them", async () => {
  const { saved, server, open } = setUp();
  const [first, second] = [await open(), await open()];
  server.put.mockRejectedValue(new Error('Offline'));
  first.add(comment('a'));
  second.add(comment('b'));
  await Promise.all([first.sync(), second.sync()]);
  expect(first.getSnapshot()).toMatchObject({ pending: true, failed: true });

  // Brings back the put passed to vi.fn; clearing the calls alone would leave the rejection in
  // place.
  server.put.mockReset();
  // Both windows read the same outbox and may send both marks. A put that meets a 409 finds its
  // twin in the list and settles as saved, so rejected stays empty.
  await Promise.all([first.sync(), second.sync()]);
  expect(saved.size).toBe(2);
  expect(textsOf(second)).toEqual(['a', 'b']);
  expect(second.getSnapshot()).toMatchObject({ pending: false, failed: false, rejected: [] });
});

it('keeps a mark that crosses the write of another window', async () => {
  const { server, open } = setUp();
  server.put.mockRejectedValue(new Error('Offline'));
  const copyOfWindow = () => {
    const items = new Map<string, string>();
    return {
      getItem: (key: string) => items.get(key) ?? null,
      setItem: (key: string, value: string) => void items.set(key, value),
    };
  };
  const [here, there] = [copyOfWindow(), copyOfWindow()];
  const [first, second] = [await open(here), await open(there)];
  await Promise.all([first.add(comment('a')), second.add(comment('b'))]);
  // Overwrites the first window's storage with a state that lacks 'a'. On reload the store finds
  // its own change neither waiting nor settled and adds it again, so the copy back carries both
  // marks.
  here.setItem('key', String(there.getItem('key')));
  first.reload();
  there.setItem('key', String(here.getItem('key')));
  second.reload();
  expect([textsOf(first).sort(), textsOf(second).sort()]).toEqual([
    ['a', 'b'],
    ['a', 'b'],
  ]);
});

it('brings no mark back that another window has removed before it was saved', async () => {
  const { saved, server, open } = setUp();
  const [first, second] = [await open(), await open()];
  const mark = comment('a');
  server.put.mockRejectedValueOnce(new Error('Offline'));
  await first.add(mark);
  // remove looks the mark up in the snapshot, so without this reload the second window would find
  // nothing to remove.
  second.reload();
  await second.remove(mark.id);
  first.reload();
  await second.sync();
  first.reload();
  await first.sync();
  expect([textsOf(first), saved.size]).toEqual([[], 0]);
});

it('lists a refused mark with its reason until it is sent again', async () => {
  const { server, open } = setUp();
  const [store, mark] = [await open(), comment('a')];
  server.put.mockRejectedValueOnce(refusal(409, 'annotation_changed'));
  store.add(mark);
  await store.sync();
  expect(store.getSnapshot()).toMatchObject({
    pending: false,
    annotations: [],
    rejected: [{ status: 409, reason: 'annotation_changed' }],
  });
  // Not awaited, but the change is in the outbox before resend first yields, so the sync below
  // sends it.
  store.resend(mark.id);
  await store.sync();
  expect(store.getSnapshot()).toMatchObject({ annotations: [{ revision: 1 }], rejected: [] });
});

it('deletes a mark that was removed while its save was on its way', async () => {
  const { saved, open } = setUp();
  const [store, mark] = [await open(), comment('a')];
  store.add(mark);
  // The outbox holds one change for an id, so the removal takes the place of the put. It is sent
  // although the server never listed the mark.
  store.remove(mark.id);
  await store.sync();
  expect([saved.size, textsOf(store)]).toEqual([0, []]);
});

// A 404 ends the passes for good after the request made on opening. After a 503 the polls to skip
// grow as 0, 1, 3: requests fall on opening and on polls 1, 3 and 7, four in all.
it.each([
  [404, 1, { access: 'none', failed: false }],
  [503, 4, { access: 'open', failed: true }],
])(
  'after a list status of %i, seven polls make %i requests in all',
  async (status, requests, state) => {
    const { server, open } = setUp();
    server.list.mockRejectedValue(refusal(status));
    const store = await open();
    for (let tick = 0; tick < 7; tick += 1) await store.poll();
    expect(server.list).toHaveBeenCalledTimes(requests);
    expect(store.getSnapshot()).toMatchObject(state);
  },
);
