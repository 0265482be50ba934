/** The console of a large company, in a real window: opening its pages, and typing in their search. */

import type { Page } from 'playwright-core';
import { rowAdder } from '../demo/data/demo-data';
import type { DemoServer } from '../demo/server';
import { WINDOW_SIZE } from '../e2e/support/running-application';
import { signInAs } from '../e2e/support/sign-in';
import { FRAME_MS, SCREEN_MS, STALL_MS, withinAllowed } from './measuring/figure';
import { timeKeystroke } from './measuring/keystroke';
import { onApplication } from './measuring/on-application';
import { instant, uuid } from './measuring/sample-values';
import { saveTabs } from './measuring/saved-tabs';
import { longestStall, median, milliseconds } from './measuring/times';

const CLIENTS = 3000;
const CONTRACTS = 5000;
const ASSIGNMENTS = 6000;
const AUDIT_ROWS = 20_000;
const OPENINGS = 5;
/** How long the user looks at a page before going on. */
const CHOOSING_MS = 1000;

const entry = (icon: string) => `nav.p-2 button:has(.icon-${icon})`;
const inTab = (id: string, shown: string) => `[aria-labelledby="tab:${id}"] ${shown}`;

/** In the order of a visit: what is pressed, and what shows that the page has its data. */
const PAGES = [
  [
    'overview',
    'button:has(.icon-building)',
    inTab('admin-overview', 'button:last-child .figures:not(:has(*))'),
  ],
  ['members', entry('user-group-2'), inTab('admin-members', 'li')],
  ['contracts', entry('file-edit'), inTab('admin-contracts', 'tbody tr')],
  ['audit trail', entry('history'), inTab('admin-audit', 'li')],
] as const;

function growCompany({ database }: DemoServer): void {
  const companyId = String(database.find('companies')[0]?.id);
  const trainers = database.find('user_company_roles', ({ role }) => role === 'trainer');
  const trainer = (n: number) => trainers[n % trainers.length]?.user_id;
  const add = rowAdder((table, row) => database.seed(table, row), companyId);
  for (let n = 0; n < CLIENTS; n += 1) {
    add(
      'profiles',
      {
        id: uuid(1, n),
        first_name: `Kim${(n * 7919) % CLIENTS}`,
        last_name: 'Muster',
        email: `kim${n}@mail.example`,
      },
      instant(n),
    );
    add('user_company_roles', { id: uuid(2, n), user_id: uuid(1, n), role: 'client' }, instant(n));
  }
  for (let n = 0; n < CONTRACTS; n += 1) {
    add(
      'client_contracts',
      {
        id: uuid(3, n),
        client_id: uuid(1, n % CLIENTS),
        title: 'Coaching',
        status: 'active',
        end_date: '2030-01-01',
      },
      instant(n),
    );
  }
  for (let n = 0; n < ASSIGNMENTS; n += 1) {
    add(
      'client_trainer_assignments',
      { id: uuid(4, n), client_contract_id: uuid(3, n % CONTRACTS), trainer_id: trainer(n) },
      instant(n),
    );
  }
  for (let n = 0; n < AUDIT_ROWS; n += 1) {
    add(
      'audit_log',
      {
        id: uuid(5, n),
        table_name: 'client_contracts',
        action: 'UPDATE',
        primary_key: { id: uuid(3, n % CONTRACTS) },
        row_old: { title: 'Before' },
        row_new: { title: 'Coaching' },
        changed_by: trainer(n),
        changed_at: instant(n),
      },
      instant(n),
    );
  }
}

/** Runs in the page: from a click until the page has laid out its data. */
async function timeOpening([pressed, shown]: readonly [string, string]): Promise<number> {
  const start = performance.now();
  await new Promise<void>((resolve) => {
    new MutationObserver((_, observer) => {
      if (!document.querySelector(shown)?.clientHeight) return;
      observer.disconnect();
      resolve();
    }).observe(document, { childList: true, subtree: true });
    document.querySelector<HTMLElement>(pressed)?.click();
  });
  return performance.now() - start;
}

/** Reloads the window on the help page, so that nothing of the console is loaded. */
async function startAfresh(page: Page): Promise<void> {
  await saveTabs(page, [{ id: 'help', type: 'help' }]);
  await page.reload();
  await page.locator(inTab('help', 'form')).waitFor();
}

export const run = () =>
  onApplication('small', async (app) => {
    const lines = new Map<string, { times: number[]; allowed: number }>();
    function record(name: string, time: number, allowed: number): void {
      lines.set(name, { times: [...(lines.get(name)?.times ?? []), time], allowed });
    }
    growCompany(app.server);
    const page = await signInAs(app, 'owner');
    await page.getByRole('main').waitFor({ timeout: 120_000 });
    await page.setViewportSize(WINDOW_SIZE);
    const pullAuditTrail = () => page.evaluate('desktopApi.pullAuditTrail()');
    // The first download is the server's time, not the screen's.
    await pullAuditTrail();

    for (let round = 0; round < OPENINGS; round += 1) {
      await startAfresh(page);
      await page.waitForTimeout(CHOOSING_MS);
      for (const [name, pressed, shown] of PAGES) {
        const stall = await longestStall(async () => {
          const time = await page.evaluate(timeOpening, [pressed, shown] as const);
          record(`opening the ${name} of a large company`, time, SCREEN_MS);
          await page.waitForTimeout(CHOOSING_MS);
        });
        record(`  the main loop's longest stall, ${name}`, stall, STALL_MS);
        if (name !== 'members' && name !== 'contracts') continue;
        const search = page.locator(inTab(`admin-${name}`, '[role="search"] input'));
        for (const text of ['k', 'ki', 'kim1', 'kim'])
          record(`  a keystroke, ${name}`, await search.evaluate(timeKeystroke, text), FRAME_MS);
      }
      record(
        '  reading 20,000 audit rows again',
        await milliseconds(async () => {
          await pullAuditTrail();
          await page.evaluate('desktopApi.getAuditPage({ offset: 19950, limit: 50 })');
        }),
        SCREEN_MS,
      );
    }
    return [...lines].map(([name, { times, allowed }]) =>
      withinAllowed(name, median(times), allowed),
    );
  });
