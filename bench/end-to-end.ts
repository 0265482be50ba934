/**
 * What a screen waits for: a page of 50 rows in the real application, from the choice of a client
 * in its window to the rows in the document.
 */
import { mkdirSync, symlinkSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import type { DemoServer } from '../demo/server';
import { runApplication } from '../e2e/support/running-application';
import { signInAs } from '../e2e/support/sign-in';
import type { PageTimes } from './end-to-end/page';
import { type Figure, figure } from './measuring/figure';
import { inFolder } from './measuring/in-folder';
import { noteText } from './measuring/notes';
import { median, milliseconds } from './measuring/times';

const NOTES_OF_EACH = 100;
const ROUNDS = 300;
const FIRST_SYNC_LIMIT_MS = 60_000;

/** The built application, but with the page of this measurement in its main window. */
function linkApplication(root: string): void {
  mkdirSync(join(root, 'out'));
  const link = (path: string, target = path) => symlinkSync(resolve(target), join(root, path));
  link('package.json');
  link('out/bridge');
  link('out/login');
  link('out/renderer', 'out/bench-page');
}

/** Returns the clients that it has written notes about. */
function writeNotes({ database, companyId: company_id }: DemoServer): string[] {
  const clients = database
    .find('profiles', ({ account_type }) => account_type === 'client')
    .map(({ id }) => String(id));
  database.together(() => {
    for (const user_id of clients) {
      for (let n = 0; n < NOTES_OF_EACH; n += 1) {
        database.write('client_notes', { user_id, company_id, content: noteText(n) });
      }
    }
  });
  return clients;
}

/** A window opens before the first synchronisation has filled every table. */
async function untilTrue(holds: () => Promise<boolean>): Promise<void> {
  for (const end = Date.now() + FIRST_SYNC_LIMIT_MS; !(await holds()); await pause(50)) {
    if (Date.now() > end) throw new Error('The notes have not arrived');
  }
}

interface Round extends PageTimes {
  readonly byHand: number;
  readonly handler: number;
}

async function measure(root: string): Promise<readonly Round[]> {
  const app = await runApplication({ size: 'company' }, root);
  try {
    const clients = writeNotes(app.server);
    const page = await signInAs(app, 'owner');
    await page.waitForFunction('globalThis.timeNotesOf');
    // Only now: the main process reads its server's address when it loads.
    const { notesReaderByHand, readNotes } = await import('./end-to-end/main-process');
    await untilTrue(async () => {
      const pages = await Promise.all(clients.map(readNotes));
      return pages.every(({ items }) => items.length === 50);
    });
    const byHand = notesReaderByHand();

    const rounds: Round[] = [];
    for (let round = 0; round < ROUNDS; round += 1) {
      const client = clients[round % clients.length] ?? '';
      rounds.push({
        byHand: await milliseconds(() => byHand(client)),
        handler: await milliseconds(() => readNotes(client)),
        ...(await page.evaluate((id) => timeNotesOf(id), client)),
      });
    }
    return rounds;
  } finally {
    await app.release();
  }
}

export const run = (): Promise<readonly Figure[]> =>
  inFolder(async (root) => {
    linkApplication(root);
    const rounds = await measure(root);
    const typical = (part: keyof Round) => median(rounds.map((round) => round[part]));
    const handler = typical('handler');
    const answered = typical('answered');
    const shown = typical('shown');
    const layers = {
      'store and handler': handler,
      bridge: answered - handler,
      'cache and document': shown - answered,
    };
    const times = { ours: shown, bare: typical('byHand') };
    const whole = figure('a page of 50 rows, from the click to the screen', times, { limit: 40 });
    const parts = Object.entries(layers).map(([layer, time]) => `${layer} ${time.toFixed(1)}`);
    return [{ ...whole, note: `${whole.note}; ${parts.join(', ')}` }];
  });
