/*
 * Runs the page storage through a whole main process with a signed-in trainer: a write, a refused
 * write for another account, and a removal.
 */
import { type RunningMain, runMain } from '@main/testing/running-main';
import { afterAll, beforeAll, expect, it } from 'vitest';

let app: RunningMain;

beforeAll(async () => {
  app = await runMain();
  await app.signIn('trainer');
});
afterAll(() => app.release());

it('keeps an item of the signed-in account, and tells the other windows', async () => {
  const chosen = await app.shown('window');
  const other = app.desktop.windows.add();
  const { userId } = app.server.account('trainer');
  const item = { account: userId, name: 'layout', value: 'Aylin' };
  // The given fields override those of the item, so set({}) sends it unchanged.
  const set = (value: object) =>
    app.desktop.requests.invokeFrom(chosen, 'page-storage:set', { ...item, ...value });

  expect(await set({})).toEqual({ success: true });
  expect(await set({ account: 'left', value: 'stale' })).toMatchObject({ success: false });
  expect(await app.ask('page-storage:get')).toEqual({ success: true, data: { layout: 'Aylin' } });
  // Exactly one event, so the refused write told nobody. The check stands before the removal,
  // which is a write of its own.
  expect(other.page.received('page-storage:changed')).toEqual([item]);
  expect(chosen.page.received('page-storage:changed')).toEqual([]);

  await set({ value: null });
  expect(await app.ask('page-storage:get')).toEqual({ success: true, data: {} });
});
