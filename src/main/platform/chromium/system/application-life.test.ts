import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { ApplicationLife } from './application-life';

let root: string;

beforeEach(() => {
  root = mkdtempSync(join(tmpdir(), 'life-'));
  writeFileSync(join(root, 'package.json'), '{"version": "2.0.1"}');
});
afterEach(() => rmSync(root, { recursive: true, force: true }));

function live(args: readonly string[] = []) {
  const steps: string[] = [];
  const pages = { agree: true };
  const life = new ApplicationLife(
    { root, args },
    {
      start: async () => {},
      windowsAgree: async () => pages.agree,
      end: async () => void steps.push('end'),
    },
  );
  return { life, steps, pages };
}

it('drains before it ends, and a failing drain holds nothing up', async () => {
  const { life, steps } = live();
  life.onQuitRequest(() => Promise.reject(new Error('disk full')));
  life.onQuitRequest(async () => {
    await new Promise(setImmediate);
    steps.push('drained');
  });
  life.onQuit(() => steps.push('quit'));
  await Promise.all([life.quit(), life.quit()]);
  expect(steps).toEqual(['drained', 'quit', 'end']);
});

it('drains nothing while a page refuses, and can be asked again', async () => {
  const { life, steps, pages } = live();
  life.onQuitRequest(async () => void steps.push('drained'));
  pages.agree = false;
  await life.quit();
  expect(steps).toEqual([]);
  pages.agree = true;
  await life.quit();
  expect(steps).toEqual(['drained', 'end']);
});

it('keeps the address that opened it until somebody can take it', async () => {
  const { life } = live(['--flag', 'quorvandel://auth/callback?code=1', 'https://example.org']);
  const addresses: string[] = [];
  life.onOpenAddress((address) => addresses.push(address));
  await new Promise(setImmediate);
  expect(addresses).toEqual(['quorvandel://auth/callback?code=1']);
});
