/*
 * Checks how logged values become text, how the files rotate and drop lines, and how console
 * output reaches both the files and the ring buffer. The formatting tests touch no disk; the
 * others write real files into a temporary folder. Since streams write asynchronously, those poll
 * with waitFor or await the closing before they read.
 */
import { readdirSync, readFileSync, statSync, utimesSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { createStandInDesktop } from '@main/platform/testing/stand-in-desktop';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { BoundedFileLog } from './bounded-file-log';
import { formatFileLog } from './file-line';
import { installLogs } from './install-logs';
import { logRingBuffer } from './ring-buffer';

let folder: string;
beforeEach(() => {
  folder = temporaryFolder();
});
afterEach(() => {
  vi.restoreAllMocks();
});

const files = () => readdirSync(folder).sort();
const textOf = (name = '') => readFileSync(join(folder, name), 'utf8');

describe('the values of a line', () => {
  const self: Record<string, unknown> = { id: 1 };
  self.self = self;
  const fields = Object.fromEntries(Array.from({ length: 25 }, (_, i) => [`f${i}`, i]));
  // If formatting called this getter, its error would turn the whole line into '[unserializable
  // log arguments]'.
  const accessor = {
    get secret() {
      throw new Error('called');
    },
  };

  // 'passwords' stays because names must match whole. A list gives only its length, so the fields
  // inside are never reached. The argument itself has depth 0, so the value of c has depth 3 and
  // becomes '[object]'.
  it.each<[string, unknown[], string]>([
    ['texts and numbers', ['[Login] ready', 3, null], '[Login] ready 3 null'],
    [
      'what people wrote, and secrets in every spelling',
      [{ Password: 'x', passwords: 2, accessToken: 'y', access_token: 'z', inner: { notes: 'n' } }],
      '{"Password":"[redacted]","passwords":2,"accessToken":"[redacted]","access_token":"[redacted]","inner":{"notes":"[redacted]"}}',
    ],
    ['lists', [[{ email: 'a@example.com' }, 2]], '{"array_length":2}'],
    ['cycles', [self], '{"id":1,"self":"[circular]"}'],
    ['depths', [{ a: { b: { c: { d: 1 } } } }], '{"a":{"b":{"c":"[object]"}}}'],
    ['accessors', [accessor], '{"secret":"[accessor]"}'],
    ['big numbers', [{ n: 10n }], '{"n":"10"}'],
  ])('keeps %s in bounds', (_what, args, text) => {
    expect(formatFileLog(args)).toBe(text);
  });

  it('names what caused an error', () => {
    const cause = new Error('unable to verify the first certificate');
    // JSON writes the line breaks of the stack as escapes, so the dot, which matches no real line
    // break, can span them.
    expect(formatFileLog([new TypeError('fetch failed', { cause })])).toMatch(
      /TypeError: fetch failed.*Caused by Error: unable to verify/,
    );
  });

  it('truncates long values', () => {
    expect(formatFileLog(['x'.repeat(2_000)])).toBe(`${'x'.repeat(1_024)}…[truncated]`);
    expect(formatFileLog([fields])).toMatch(/"f19":19,"__truncated":true}$/);
    // Twelve of the twenty arguments stay: 12,000 characters and 11 spaces make 12,011, cut to
    // 8,192.
    expect(formatFileLog(Array.from({ length: 20 }, () => 'x'.repeat(1_000)))).toHaveLength(8_192);
  });
});

describe('log files', () => {
  it('rotate without splitting a line, and delete the oldest', async () => {
    writeFileSync(join(folder, 'app_old.log'), 'old');
    // Dated 1970, it is the oldest: with two files allowed, the current one and the one before it
    // leave it no room.
    utimesSync(join(folder, 'app_old.log'), 1, 1);
    writeFileSync(join(folder, 'mine.txt'), 'not a log');
    const log = new BoundedFileLog(folder, { fileBytes: 100, files: 2, totalBytes: 1_000 });
    for (const line of ['first', 'second']) {
      log.write('info', [line.repeat(10)]);
      await vi.waitFor(() =>
        expect(files().some((file) => textOf(file).includes(line))).toBe(true),
      );
    }
    await log.close();
    const [first, second, ...others] = files();
    expect(others).toEqual(['mine.txt']);
    expect(textOf(first)).toMatch(/^\[\S+Z\] \[INFO\] (first){10}\n$/);
    expect(textOf(second)).toMatch(/^\[\S+Z\] \[INFO\] (second){10}\n$/);
    expect(statSync(join(folder, first ?? '')).mode & 0o777).toBe(0o600);
  });

  it('drop lines rather than buffer them, and log how many', async () => {
    const log = new BoundedFileLog(folder);
    const long = Array.from({ length: 12 }, () => 'x'.repeat(1_000));
    // Each line takes 8,228 bytes, so the eighth brings the buffer to 65,824, above its 65,536.
    // The loop never yields, so nothing drains and the other twelve are dropped.
    for (let line = 0; line < 20; line += 1) log.write('debug', long);
    await vi.waitFor(() => {
      log.write('warn', ['after']);
      expect(textOf(files()[0])).toMatch(/\[\d+ log lines skipped under backpressure\] after/);
    });
    await log.close();
  });
});

it('records console output, and opens the folder on its shortcut', async () => {
  // Replaced before the logs are installed, so that they wrap the spy and pass the line on to it.
  const shown = vi.spyOn(console, 'info').mockImplementation(() => {});
  const desktop = createStandInDesktop();
  desktop.app.userData = folder;
  const close = installLogs(desktop);
  // since() leaves out an equal timestamp, and the line may be logged within this same
  // millisecond.
  const before = new Date(Date.now() - 1).toISOString();
  console.info('[Test] hello', { token: 'secret' });
  desktop.press('CommandOrControl+Shift+L');
  await close();
  console.info('[Test] unheard');

  expect(shown).toHaveBeenCalledWith('[Test] hello', { token: 'secret' });
  expect(logRingBuffer.since(before)).toMatchObject([{ level: 'info' }]);
  expect(logRingBuffer.since('no date')).toHaveLength(logRingBuffer.length);
  const [file] = readdirSync(join(folder, 'logs'));
  expect(textOf(join('logs', file ?? ''))).toMatch(
    /\[INFO\] \[Test\] hello {"token":"\[redacted\]"}\n$/,
  );
  expect(desktop.outside.folders).toEqual([join(folder, 'logs')]);
});
