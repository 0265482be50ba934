import { installDesktop } from '@main/platform/current';
import { createStandInDesktop, type StandInDesktop } from '@main/platform/testing/stand-in-desktop';
import { captureLog } from '@main/testing/captured-log';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { mainSdkService } from '../sdk/main-sdk-service';
import { ChangeBuffer } from './change-buffer';

let desktop: StandInDesktop;
let buffer: ChangeBuffer;
let log: ReturnType<typeof captureLog>;

beforeEach(() => {
  vi.useFakeTimers();
  log = captureLog();
  desktop = createStandInDesktop();
  installDesktop(desktop);
  // `received` reads the first window, so without this one it would give undefined instead of a
  // list.
  desktop.windows.add();
  buffer = new ChangeBuffer();
});
afterEach(() => {
  mainSdkService.clear();
  log.release();
  vi.useRealTimers();
});

const rows = (...ids: string[]) => ids.map((id) => ({ id }));
const insert = (...ids: string[]) => ({
  inserts: rows(...ids),
  updates: [],
  deletes: [],
  news: ids,
});
const received = (table: string) =>
  desktop.windows.all()[0]?.page.received(`sync:changes:${table}`);

it('sends a table’s changes together, half a second after the last one', () => {
  buffer.send('tasks', insert('a'));
  vi.advanceTimersByTime(400);
  buffer.send('tasks', { inserts: [], updates: [], deletes: ['b'] });
  buffer.send('habits', insert('c'));
  // The change at 400 ms restarted the wait for tasks, so at 899 ms nothing has gone out and at
  // 900 ms both changes go as one.
  vi.advanceTimersByTime(499);
  expect(received('tasks')).toEqual([]);
  vi.advanceTimersByTime(1);
  expect(received('tasks')).toEqual([{ ...insert('a'), deletes: ['b'] }]);
  expect(received('habits')).toHaveLength(1);
});

it('makes the windows refetch changes that are too large to send, or never sent', () => {
  const everything = { inserts: [], updates: [], deletes: [] };
  // Far above the limit of 2,000 rows, so the insert held before it is given up as well and one
  // empty set goes out.
  const ids = Array.from({ length: 200_000 }, (_, id) => String(id));
  buffer.send('metric_entries', insert('a'));
  buffer.send('metric_entries', { inserts: [], updates: [], deletes: ids });
  buffer.send('workout_session_sets', insert('a'));
  // This table has no wait: the message is there before the clock moves.
  expect(received('workout_session_sets')).toEqual([everything]);
  vi.advanceTimersByTime(500);
  expect(received('metric_entries')).toEqual([everything]);
});

it('never shows one account the rows of another', () => {
  mainSdkService.setUserId('former');
  buffer.send('client_notes', insert('of the former'));
  buffer.send('tasks', insert('of the former'));
  // Held rows meet the new account in two ways: a later send replaces those of client_notes, and
  // the timer drops those of tasks.
  mainSdkService.setUserId('next');
  buffer.send('client_notes', insert('of the next'));
  vi.advanceTimersByTime(500);
  expect(received('client_notes')).toEqual([insert('of the next')]);
  expect(received('tasks')).toEqual([]);
});
