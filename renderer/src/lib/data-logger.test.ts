/*
 * Checks what `dlog` writes to the console and forwards to the main process, and how it shortens
 * or replaces values that don't fit a line.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { dlog } from './data-logger';

const written = vi.spyOn(console, 'log').mockImplementation(() => undefined);

afterEach(() => {
  vi.unstubAllGlobals();
  // Clears the recorded calls but leaves the silent `console.log` in place for the next test.
  vi.clearAllMocks();
});

const line = (): unknown[] => written.mock.lastCall ?? [];

it('writes to the console and hands the same line to the main process', () => {
  const rendererLog = vi.fn();
  vi.stubGlobal('desktopApi', { rendererLog });
  dlog.ipc('profiles:get', { id: 'a' }, 3);
  expect(line()).toEqual([
    expect.stringMatching(/^\[\d\d:\d\d:\d\d\.\d{3}\] \[IPC\]$/),
    '→ profiles:get',
    '{"input":{"id":"a"},"result":3}',
  ]);
  expect(rendererLog.mock.calls).toEqual([['log', ...line()]]);
});

it('keeps lines short and never fails', () => {
  const ring: { self?: unknown } = {};
  // A record that contains itself makes `JSON.stringify` throw, so `String` has to step in.
  ring.self = ring;
  // 100 texts of 50 letters exceed the 2000 characters allowed for a record.
  const wide = Object.fromEntries(Array.from({ length: 100 }, (_, i) => [i, 'x'.repeat(50)]));
  dlog.info('[Tag]', null, 42, true, { text: 'y'.repeat(300) }, wide, ring);
  const [, none, number, flag, record, cut, plain] = line();
  expect([none, number, flag, plain]).toEqual(['null', 42, true, '[object Object]']);
  expect(record).toBe(`{"text":"${'y'.repeat(200)}…"}`);
  expect(cut).toHaveLength(2000 + '… [truncated]'.length);
});
