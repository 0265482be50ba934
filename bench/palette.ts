/** A letter typed into the command palette of a company with 5,000 clients, in a real window. */

import { randomUUID } from 'node:crypto';
import type { DemoServer } from '../demo/server';
import { signInAs } from '../e2e/support/sign-in';
import { withinFrame } from './measuring/figure';
import { onApplication } from './measuring/on-application';
import { median } from './measuring/times';

const CLIENTS = 5_000;
/**
 * Neighbouring texts differ, also from the empty one back to "a" in the next round, since
 * `timeLetter` throws if the list stays the same. Five rounds of these twelve give 60 times.
 */
const TEXTS = ['a', 'an', 'ann', 'anna', 'k', 'kl', 'klx', 'klxq', 'c', 'cl', 'clo', ''];

/** Copies of one client under the names of the others; the last one is called "Zzlast". */
function addClients({ database }: DemoServer): void {
  const people = database.find('profiles');
  const [contract] = database.find('client_contracts', ({ status }) => status === 'active');
  const model = database.get('profiles', contract?.client_id);
  if (!contract || !model) throw new Error('The demo has no active client');
  // First names change with each copy, last names after every 64: copies 1 to 63 share one, and
  // copy 64 begins the next.
  for (let n = 1; n <= CLIENTS; n += 1) {
    const id = randomUUID();
    database.seed('profiles', {
      ...model,
      id,
      first_name: people[n % people.length]?.first_name,
      last_name: n === CLIENTS ? 'Zzlast' : people[(n >> 6) % people.length]?.last_name,
      email: `${n}@mail.example`,
    });
    // The copied contract keeps its active status but points to the new profile, so the copy
    // counts as an active client like its model.
    database.seed('client_contracts', { ...contract, id: randomUUID(), client_id: id });
  }
}

/** Runs in the page: from the input event until the list is laid out. */
async function timeLetter(text: string): Promise<number> {
  // Lets work left over from the letter before finish outside the measured time.
  await new Promise((resolve) => setTimeout(resolve, 30));
  const field = document.querySelector('[role="dialog"] input');
  // Sets the text through the prototype, past any `value` property on the element itself. React,
  // for one, puts such a property there and ignores an input event whose text it already knows.
  Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(field, text);
  const before = document.querySelector('[role="listbox"]');
  const start = performance.now();
  field?.dispatchEvent(new InputEvent('input', { bubbles: true }));
  // The new list must be there after this one microtask; a later update ends in the error below.
  await Promise.resolve();
  const list = document.querySelector('[role="listbox"]');
  // Asking for the rectangle forces the layout, which puts its cost into the time.
  if (!list?.getBoundingClientRect() || list === before) throw new Error('The list is unchanged');
  return performance.now() - start;
}

export const run = () =>
  onApplication('company', async (app) => {
    addClients(app.server);
    const page = await signInAs(app, 'owner');
    await page.getByRole('main').waitFor();
    await page.keyboard.press('Control+k');
    await page.keyboard.type('Zzlast');
    // Finding the client seeded last shows that the palette has the large company before the
    // timing starts.
    await page.getByRole('option', { name: 'Zzlast' }).waitFor({ timeout: 120_000 });
    const times: number[] = [];
    for (let round = 0; round < 5; round += 1) {
      for (const text of TEXTS) times.push(await page.evaluate(timeLetter, text));
    }
    return [withinFrame('a letter typed into the palette with 5,000 clients', median(times))];
  });
