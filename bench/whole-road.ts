/**
 * What a screen waits for: a page of 50 rows in the real application, from the choice in its
 * window to the rows in the document, over the bare statements read by hand.
 */
import { mkdirSync, mkdtempSync, rmSync, symlinkSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import type { DemoServer } from '../demo/server';
import { runApplication } from '../e2e/support/running-application';
import { signInAs } from '../e2e/support/sign-in';
import type { PageTimes } from './whole-road/page';

const NOTES_OF_EACH = 100;
const ROUNDS = 300;

/** The built application, but with the page of this measurement in its main window. */
function applicationWithOwnPage(): string {
  const root = mkdtempSync(join(tmpdir(), 'bench-road-'));
  mkdirSync(join(root, 'out'));
  const link = (path: string, target = path) => symlinkSync(resolve(target), join(root, path));
  link('package.json');
  link('out/bridge');
  link('out/login');
  link('out/renderer', 'out/bench-page');
  return root;
}

/** Answers the clients that it has written notes about. */
function writeNotes({ database, companyId: company_id }: DemoServer): string[] {
  const clients = database
    .find('profiles', ({ account_type }) => account_type === 'client')
    .map(({ id }) => String(id));
  database.together(() => {
    for (const user_id of clients) {
      for (let n = 0; n < NOTES_OF_EACH; n += 1) {
        const content = `Note ${n}: slept well, the shoulder is better, next week one set more.`;
        database.write('client_notes', { user_id, company_id, content });
      }
    }
  });
  return clients;
}

async function milliseconds(work: () => unknown): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

const median = (values: number[]): number =>
  values.sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;

interface Round extends PageTimes {
  readonly byHand: number;
  readonly handler: number;
}

export async function run() {
  const root = applicationWithOwnPage();
  const app = await runApplication({ size: 'company' }, root);
  try {
    const clients = writeNotes(app.server);
    const page = await signInAs(app, 'owner');
    await page.waitForFunction('globalThis.timeNotesOf');
    // Only now: the main process reads its server's address when it loads.
    const { notesReaders } = await import('./whole-road/main-process');
    const { byHand, asHandler } = notesReaders();

    const rounds: Round[] = [];
    for (let round = 0; round < ROUNDS; round += 1) {
      const client = clients[round % clients.length] ?? '';
      rounds.push({
        byHand: await milliseconds(() => byHand(client)),
        handler: await milliseconds(() => asHandler(client)),
        ...(await page.evaluate((id) => timeNotesOf(id), client)),
      });
    }
    const typical = (part: keyof Round) => median(rounds.map((round) => round[part]));
    const [bare, handler, answered, shown] = [
      typical('byHand'),
      typical('handler'),
      typical('answered'),
      typical('shown'),
    ];
    const ms = (time: number) => `${time.toFixed(2)} ms`;
    return [
      {
        name: 'a page of 50 rows on the screen, over the bare statements',
        ratio: shown / bare,
        note: `${ms(shown)} (store and handler ${ms(handler)}, bridge ${ms(answered - handler)}, cache and document ${ms(shown - answered)}) to ${ms(bare)}`,
      },
    ];
  } finally {
    await app.release();
    rmSync(root, { recursive: true, force: true });
  }
}
