/** The chat in a real window: 1,000 messages loaded, and 500 conversations under a burst. */

import { randomUUID } from 'node:crypto';
import type { Page } from 'playwright-core';
import type { DemoServer } from '../demo/server';
import { TestClient } from '../demo/testing/client';
import { signInAs } from '../e2e/support/sign-in';
import { withinFrame, withinStall } from './measuring/figure';
import { onApplication } from './measuring/on-application';
import { list } from './measuring/sample-values';
import { median } from './measuring/times';

const CONVERSATIONS = 500;
const MESSAGES = 1000;
const BURST = 100;
/**
 * The parent of the panel must not be hidden, so a list that stays in the document behind another
 * tab doesn't match.
 */
const INBOX = ':not([hidden]) > [role="tabpanel"] ul';

/** Groups of the trainer and the manager. The first holds the long history. */
function fill({ database, companyId: company_id, account }: DemoServer): string[] {
  const members = [account('trainer').userId, account('manager').userId];
  const ids = list(CONVERSATIONS, () => randomUUID());
  database.together(() => {
    for (const [place, id] of ids.entries()) {
      database.write('chat_conversations', {
        id,
        company_id,
        title: `Kurs ${place}`,
        is_group: true,
        is_archived: false,
      });
      for (const user_id of members) {
        database.write('chat_conversation_participants', {
          conversation_id: id,
          company_id,
          user_id,
          role: 'member',
          is_active: true,
          unread_count: 0,
        });
      }
    }
    // One message an hour, oldest first: place 0 is 1,000 hours old and place 999 one hour. Only
    // place 0 has the text that the run searches for, so finding it leads to the far end of the
    // history.
    for (let place = 0; place < MESSAGES; place += 1) {
      database.write('chat_messages', {
        conversation_id: ids[0],
        company_id,
        sender_id: members[place % 2],
        content: place === 0 ? 'Ganz am Anfang' : `Nächste Woche legen wir ${place} g drauf.`,
        status: 'read',
        created_at: new Date(Date.now() - (MESSAGES - place) * 3_600_000).toISOString(),
      });
    }
  });
  return ids;
}

/** Runs in the page: from a typed character until the page is laid out. */
async function timeKeystroke(): Promise<number> {
  // Lets the work that the previous keystroke left behind run before the clock starts.
  await new Promise((resolve) => setTimeout(resolve, 30));
  const field = document.querySelector('textarea');
  field?.focus();
  const start = performance.now();
  document.execCommand('insertText', false, 'a');
  // Updates that the input event queued as microtasks run here, before the layout is read.
  await Promise.resolve();
  // Reading clientHeight forces the layout, so its cost falls within the measured time. A missing,
  // unlaid or empty field throws instead of giving a time that is too good.
  if (!field?.clientHeight || !field.value) throw new Error('Nothing was typed');
  return performance.now() - start;
}

/** The longest time for which the page's loop was blocked while `work` ran. */
async function longestStallIn(page: Page, work: () => Promise<unknown>): Promise<number> {
  // The state stays in the page and the handle points to it, so the timer keeps ticking there
  // while the work is driven from here. A blocked loop delays the next tick: a task of 80 ms shows
  // as a gap of at least about 80 ms between two ticks.
  const watch = await page.evaluateHandle(() => {
    const state = { longest: 0, last: performance.now(), timer: 0 };
    state.timer = window.setInterval(() => {
      state.longest = Math.max(state.longest, performance.now() - state.last);
      state.last = performance.now();
    }, 1);
    return state;
  });
  await work();
  return watch.evaluate(({ longest, timer }) => {
    clearInterval(timer);
    return longest;
  });
}

/** Not a locator, whose search through a large page would be the longest stall. */
const shows = (page: Page, selector: string, text: string) =>
  page.waitForFunction(
    ([where, what]) => document.querySelector(where)?.textContent?.includes(what),
    [selector, text] as const,
    { polling: 50 },
  );

export const run = () =>
  onApplication('small', async (app) => {
    // The first conversation holds the 1,000 messages; the other 499 are empty until the burst.
    const [long, ...others] = fill(app.server);
    const manager = await TestClient.signIn(app.server, app.server.account('manager'));
    // The manager sends over the API, so in the trainer's window these are messages from someone
    // else.
    const post = (conversation_id: string | undefined, content: string) =>
      manager.send('POST', '/api/v2/chat/messages', { id: randomUUID(), conversation_id, content });
    const page = await signInAs(app, 'trainer');
    await page.locator('[data-coach-tour="nav-chat"]').click();
    const search = page.getByRole('search').getByRole('textbox').first();
    await search.fill('Ganz am Anfang');
    await page
      .getByRole('button', { name: /Ganz am Anfang/ })
      .first()
      .click();
    // Waits until the oldest message is in the log, so that the keystrokes are timed with the
    // history open and not with the search result.
    await shows(page, '[role="log"]', 'Ganz am Anfang');

    const keystrokes: number[] = [];
    // Playwright sends the function's source to the page, so it may use nothing from this module.
    for (let round = 0; round < 40; round += 1) keystrokes.push(await page.evaluate(timeKeystroke));
    const arrivals: number[] = [];
    for (let round = 0; round < 9; round += 1) {
      arrivals.push(
        await longestStallIn(page, async () => {
          await post(long, `Neu ${round}`);
          // The wait belongs to the measured work. Without it the watch could end when the server
          // has answered, before the window has drawn the message.
          await shows(page, '[role="log"] > :last-child', `Neu ${round}`);
        }),
      );
    }
    await page.locator('textarea').clear();
    await page.locator('[data-tab-id="chat-inbox"]').click();
    // The search text from the start would still narrow the list; the burst needs all 500
    // conversations in it.
    await page.getByRole('tabpanel').getByRole('textbox').clear();
    // The title of the last conversation, 500 - 1, which has to change together with
    // CONVERSATIONS.
    await page.getByRole('tabpanel').getByText('Kurs 499').waitFor();
    // A window's first notification sound opens the audio device, which is not the list's cost.
    await post(others.at(-1), 'Vorab');
    await shows(page, INBOX, 'Vorab');
    const burst = await longestStallIn(page, async () => {
      // One message for each of the conversations 1 to 100, each sent after the answer to the one
      // before. The last conversation, which got the message beforehand, isn't among them.
      for (const [place, id] of others.slice(0, BURST).entries())
        await post(id, `Schwall ${place}`);
      // Schwall 99 is sent last, so the stall is watched until the end of the burst has reached
      // the list.
      await shows(page, INBOX, `Schwall ${BURST - 1}`);
    });

    return [
      withinFrame(`a keystroke under ${MESSAGES} messages`, median(keystrokes)),
      withinStall(`an incoming message after ${MESSAGES}`, median(arrivals)),
      withinStall(`${BURST} messages into ${CONVERSATIONS} conversations`, burst),
    ];
  });
