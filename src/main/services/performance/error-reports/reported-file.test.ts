/*
 * Checks how reportedFile names files inside and outside the root, with either kind of slash, and
 * that module names and web addresses stay whole.
 */
import { expect, it } from 'vitest';
import { reportedFile } from './reported-file';

const WINDOWS_ROOT = 'C:\\Users\\Lena Vogt\\app';

// The app-2 case needs the slash after the root: a bare prefix would match it.
it.each([
  ['C:\\Users\\Lena Vogt\\app\\out\\main\\index.js', WINDOWS_ROOT, 'app:///out/main/index.js'],
  ['C:/Users/Lena Vogt/app/out/main/index.js', WINDOWS_ROOT, 'app:///out/main/index.js'],
  ['/home/lena/app/out/main/index.js', '/home/lena/app', 'app:///out/main/index.js'],
  ['/home/lena/app-2/index.js', '/home/lena/app', 'index.js'],
  ['file:///home/lena/x.js', '/home/lena/app', 'x.js'],
  ['node:internal/fs/utils', '/home/lena/app', 'node:internal/fs/utils'],
  ['https://app.localhost/main.js', '/home/lena/app', 'https://app.localhost/main.js'],
])('reports %s below %s as %s', (filename, root, reported) =>
  expect(reportedFile(filename, root)).toBe(reported),
);
