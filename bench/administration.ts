/** The console of a large company, in a real window: opening its pages, and typing in their search. */
import type { Page } from 'playwright-core';
import { rowAdder } from '../demo/data/demo-data';
import type { DemoServer } from '../demo/server';
import { runApplication } from '../e2e/support/running-application';
import { signInAs } from '../e2e/support/sign-in';
import { type Figure, figure } from './measuring/figure';
import { instant, uuid } from './measuring/sample-values';
import { longestStall, median } from './measuring/times';

const CLIENTS = 3000;
const CONTRACTS = 5000;
const ASSIGNMENTS = 6000;
const AUDIT_ROWS = 20_000;
const OPENINGS = 5;
const FRAME_MS = 16;
const SCREEN_MS = 100;
const STALL_MS = 50;

/** The sidebar's entry by its icon, and what shows that the page has its data. */
const PAGES = [
  ['overview', 'dashboard', 'button:last-child .figures:not(:has(*))'],
  ['members', 'user-group-2', 'li'],
  ['contracts', 'file-edit', 'tbody tr'],
  ['audit trail', 'history', 'li'],
] as const;

function growCompany({ database }: DemoServer): void {
  const companyId = String(database.find('companies')[0]?.id);
  const trainers = database.find('user_company_roles', ({ role }) => role === 'trainer');
  const trainer = (n: number) => trainers[n % trainers.length]?.user_id;
  const add = rowAdder((table, row) => database.seed(table, row), companyId);
  for (let n = 0; n < CLIENTS; n += 1) {
    const name = { first_name: `Kim${(n * 7919) % CLIENTS}`, last_name: 'Muster' };
    add('profiles', { id: uuid(1, n), ...name, email: `kim${n}@mail.example` }, instant(n));
    add('user_company_roles', { id: uuid(2, n), user_id: uuid(1, n), role: 'client' }, instant(n));
  }
  for (let n = 0; n < CONTRACTS; n += 1) {
    const contract = {
      client_id: uuid(1, n % CLIENTS),
      title: 'Coaching',
      status: 'active',
      end_date: '2030-01-01',
    };
    add('client_contracts', { id: uuid(3, n), ...contract }, instant(n));
  }
  for (let n = 0; n < ASSIGNMENTS; n += 1) {
    const assignment = { client_contract_id: uuid(3, n % CONTRACTS), trainer_id: trainer(n) };
    add('client_trainer_assignments', { id: uuid(4, n), ...assignment }, instant(n));
  }
  for (let n = 0; n < AUDIT_ROWS; n += 1) {
    const change = {
      table_name: 'client_contracts',
      action: 'UPDATE',
      primary_key: { id: uuid(3, n % CONTRACTS) },
    };
    const values = { row_old: { title: 'Before' }, row_new: { title: 'Coaching' } };
    add(
      'audit_log',
      { id: uuid(5, n), ...change, ...values, changed_by: trainer(n), changed_at: instant(n) },
      instant(n),
    );
  }
}

/** Runs in the page: from the click on a sidebar entry until the page shows its data. */
async function timeOpening([icon, shown]: readonly [string, string]): Promise<number> {
  const opened = '[role="tabpanel"]:not([aria-labelledby="tab:admin-privacy"])';
  const start = performance.now();
  document.querySelector<HTMLElement>(`nav.p-2 button:has(.icon-${icon})`)?.click();
  await new Promise<void>((resolve) => {
    new MutationObserver((_, observer) => {
      if (!document.querySelector(`${opened} ${shown}`)?.clientHeight) return;
      observer.disconnect();
      resolve();
    }).observe(document, { childList: true, subtree: true });
  });
  return performance.now() - start;
}

/** Runs in the page: from a change of the search text until the field shows it. */
async function timeKeystroke(text: string): Promise<number> {
  const field = document.querySelector<HTMLInputElement>('[role="tabpanel"] [role="search"] input');
  if (!field) throw new Error('The page has no search');
  field.select();
  await new Promise((resolve) => setTimeout(resolve, 50));
  const start = performance.now();
  document.execCommand('insertText', false, text);
  await Promise.resolve();
  return document.body.clientHeight > 0 ? performance.now() - start : Number.NaN;
}

/** Starts the window anew on the console's lightest page, so that nothing is cached. */
async function startAfresh(page: Page): Promise<void> {
  await page.evaluate(() => {
    const id = 'admin-privacy';
    const layout = JSON.parse(localStorage.getItem('quorvandel-layout') ?? '{}');
    const tabs = { [id]: { id, type: id, title: id, params: {}, dirty: false, pinned: false } };
    const panes = [{ id: 'main', tabs: [id], activeTabId: id }];
    localStorage.setItem('quorvandel-layout', JSON.stringify({ ...layout, tabs, panes }));
  });
  await page.reload();
  await page.locator('nav.p-2 .icon-history').waitFor();
  await page.waitForTimeout(500);
}

export async function run(): Promise<readonly Figure[]> {
  const app = await runApplication({ size: 'small' });
  try {
    growCompany(app.server);
    const page = await signInAs(app, 'owner');
    await page.getByRole('main').waitFor({ timeout: 120_000 });
    await page.setViewportSize({ width: 1440, height: 900 });
    await page.locator('button:has(.icon-building)').first().click();
    await page.locator('nav.p-2 .icon-shield').click();
    const figures: Figure[] = [];
    for (const [name, icon, shown] of PAGES) {
      const openings: number[] = [];
      const stalls: number[] = [];
      for (let round = 0; round < OPENINGS; round += 1) {
        await startAfresh(page);
        stalls.push(
          await longestStall(
            async () =>
              void openings.push(await page.evaluate(timeOpening, [icon, shown] as const)),
          ),
        );
      }
      figures.push(
        figure(
          `opening the ${name} of a large company`,
          { ours: median(openings), bare: SCREEN_MS },
          { limit: 1, bare: 'a screen' },
        ),
        figure(
          '  its longest stall of the main loop',
          { ours: median(stalls), bare: STALL_MS },
          { limit: 1, bare: 'allowed' },
        ),
      );
      if (name !== 'members' && name !== 'contracts') continue;
      const keystrokes: number[] = [];
      for (let round = 0; round < 20; round += 1)
        keystrokes.push(await page.evaluate(timeKeystroke, round % 2 ? 'kim' : `kim${round / 2}`));
      figures.push(
        figure(
          '  a keystroke in its search',
          { ours: median(keystrokes), bare: FRAME_MS },
          { limit: 1, bare: 'a frame' },
        ),
      );
    }
    return figures;
  } finally {
    await app.release();
  }
}
