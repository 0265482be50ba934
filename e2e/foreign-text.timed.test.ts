/*
 * Puts extremely long or awkward texts wherever strangers, clients, colleagues or a language model
 * can write, and checks that the window still lays them out quickly. Speed is measured as a ratio
 * to a plain text on the same machine, not in milliseconds. A local server counts connections,
 * which shows whether the page called an address inside such a text. That count runs on through
 * the whole file, so the two tests that expect no call must come before the lessons, which do
 * cause one.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { beforeAll, expect, it, vi } from 'vitest';
import { intakeState } from '../demo/intake/intake-state';
import { press } from './support/controls';
import { withAi } from './support/with-screens';
import { signedInAs } from './support/workstation';

const ENDLESS = 100_000;
/** Each begins with what it has too much of. */
const HOSTILE = [
  `Accents${'\u0301'.repeat(ENDLESS)}`,
  `Hands 👍${'🏽'.repeat(ENDLESS)}`,
  `Joined ${'ب'.repeat(ENDLESS)}`,
  `Turns ${'aא'.repeat(ENDLESS / 2)}`,
  `Hebrew ${'שלום עולם '.repeat(2000)}`,
  `Letters ${'A'.repeat(10_000)}`,
  `Neighbours ${'3x'.repeat(10_000)}`,
  `Blanks${' '.repeat(ENDLESS)}b`,
  `Tabs${'\t'.repeat(ENDLESS)}b`,
  `Cells\n\n${'|a'.repeat(500)}|\n${'|-'.repeat(500)}|\n${'|\n'.repeat(500)}`,
  `Emphasis ${'*a_'.repeat(10_000)}`,
];
/**
 * Takes the leading ASCII letters, so "Accents" followed by its 100,000 marks yields "Accents".
 * The tests use this short word to find a text and to name it in a failure.
 */
const kindOf = (text: string) => /^\w+/.exec(text)?.[0] ?? '';

const owner = signedInAs('owner', {}, withAi());
const called = vi.fn();
let address: string;

beforeAll(async () => {
  // Port 0 lets the system choose a free port, which is why the address can be built only after
  // the listening event.
  const stranger = createServer((_, response) => response.end()).listen(0, '127.0.0.1');
  // Counts connections and not requests: the address says https while this server speaks plain
  // HTTP, so a call would fail in the handshake but still be noticed.
  stranger.on('connection', called);
  await new Promise((resolve) => stranger.once('listening', resolve));
  address = `https://127.0.0.1:${(stranger.address() as AddressInfo).port}/x`;
  // Vitest runs a function returned from beforeAll as the teardown.
  return () => stranger.close();
});

/** Runs in the page. It takes some 30 ms. */
function layOutPlainText() {
  const plain = document.createElement('p');
  plain.style.cssText = 'position: fixed; width: 600px';
  plain.textContent = 'Ordinary words of an ordinary text. '.repeat(3000);
  document.body.append(plain);
  // Reading the box forces the layout at once; without it the paragraph would be removed before it
  // was ever laid out.
  plain.getBoundingClientRect();
  plain.remove();
}

/**
 * How long the window takes to lay out this, else all that it shows, for each time that it takes
 * for a long plain text: a slow or busy machine needs longer for both.
 */
async function timesPlainText(shown = owner.page.locator('body')) {
  const session = await owner.page.context().newCDPSession(owner.page);
  // Thread ticks count the time the thread really works, so waiting for other processes is left
  // out.
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  const spent = async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    // The metric is a running total, hence the differences below. If it is missing, NaN spreads to
    // the result, and no NaN is less than the limit, so the test fails instead of passing
    // unmeasured.
    return metrics.find(({ name }) => name === 'LayoutDuration')?.value ?? Number.NaN;
  };
  const times: number[] = [];
  const plainTimes: number[] = [];
  for (let round = 0; round < 3; round += 1) {
    const before = await spent();
    // Each reading of the box forces a layout. Without the one in between, hiding and showing
    // would cancel out and nothing would be laid out again.
    await shown.evaluate(({ style }) => {
      style.display = 'none';
      document.body.getBoundingClientRect();
      style.display = '';
      document.body.getBoundingClientRect();
    });
    const between = await spent();
    await owner.page.evaluate(layOutPlainText);
    times.push(between - before);
    plainTimes.push((await spent()) - between);
  }
  await session.detach();
  // The quickest of three rounds is the one least disturbed. With 60, 45 and 50 ms against 30, 32
  // and 31 ms the result is 45 / 30 = 1.5.
  return Math.min(...times) / Math.min(...plainTimes);
}

/** Some 100 ms. Screens that hold nothing endless take a tenth of it. */
const LIMIT = 3;

it('shows every submission at once, and calls no address in it', async () => {
  const { submissions } = intakeState(owner.server.documents);
  const { companyId, database } = owner.server;
  const [sample] = submissions.all(companyId).filter(({ status }) => status === 'new');
  const [survey] = database.find('surveys', ({ name }) => name === 'Bewegungscheck');
  for (const text of HOSTILE) {
    // A copy of a real submission under an id of its own, so all eleven stand in the inbox
    // together. The text goes into the name, a plain answer and a Markdown picture, and the
    // address also into a video.
    submissions.put(companyId, {
      ...sample,
      id: crypto.randomUUID(),
      first_name: text,
      configuration_snapshot: survey?.configuration,
      answers: {
        remarks: text,
        history: `![${text}](${address})\n\n${text}`,
        video: { url: address, name: 'Befund.docx' },
      },
    });
  }
  const inbox = await owner.openTab({ type: 'intake-inbox', title: 'Intake inbox' });
  for (const text of HOSTILE) {
    await inbox.getByPlaceholder('Search name').fill(kindOf(text));
    await inbox.getByRole('button', { name: kindOf(text) }).click();
    // The address has to appear as a title, so the reader can see where it leads although nothing
    // was loaded from it.
    await inbox.getByTitle(address).waitFor();
    expect(await timesPlainText(), kindOf(text)).toBeLessThan(LIMIT);
  }
  await owner.pictures('foreign-text-inbox');
  expect(called).not.toHaveBeenCalled();
});

it('shows messages and names at once, and calls no address in them', async () => {
  const { database } = owner.server;
  const { userId } = owner.server.account('owner');
  const [place] = database.find('chat_conversation_participants', (row) => row.user_id === userId);
  const [message] = database.find(
    'chat_messages',
    (row) => row.conversation_id === place?.conversation_id && row.sender_id !== userId,
  );
  const params = { conversationId: String(place?.conversation_id) };
  const chat = await owner.openTab({ type: 'chat-conversation', params });
  for (const text of HOSTILE) {
    // The same message and sender are overwritten in each round, so the open chat has to take up
    // every text live.
    database.write('chat_messages', { id: message?.id, content: text });
    database.write('profiles', { id: message?.sender_id, first_name: text, full_name: text });
    await chat.getByRole('article').getByText(kindOf(text)).waitFor();
    await chat.getByRole('heading', { name: kindOf(text) }).waitFor();
    expect(await timesPlainText(), kindOf(text)).toBeLessThan(LIMIT);
  }
  database.write('chat_messages', { id: message?.id, media_url: address, media_type: 'image' });
  await chat.getByTitle(address).waitFor();
  await owner.pictures('foreign-text-chat');
  expect(called).not.toHaveBeenCalled();
});

it('shows lessons at once, and asks other hosts for the pictures that the team has linked', async () => {
  const { database } = owner.server;
  const [lesson] = database.find('kb_lessons', ({ title }) => title === 'Warum Technik zählt');
  const courses = await owner.openTab({ type: 'kb-browser', title: 'Courses' });
  await press(courses, 'Training verstehen');
  await press(courses, 'Sauber heben');
  await press(courses, 'Warum Technik zählt');
  for (const text of HOSTILE) {
    database.write('kb_lessons', { id: lesson?.id, content_markdown: text });
    await courses.getByText(kindOf(text)).first().waitFor();
    expect(await timesPlainText(), kindOf(text)).toBeLessThan(LIMIT);
  }
  database.write('kb_lessons', { id: lesson?.id, content_markdown: `![Picture](${address})` });
  await courses.getByText('Picture').waitFor();
  // Here the call is wanted. It also proves that the listener notices a picture being loaded,
  // which gives weight to the two tests that expect silence.
  await expect.poll(() => called.mock.calls.length).toBeGreaterThan(0);
});

it('shows the names of all clients at once', async () => {
  const { database } = owner.server;
  const clients = await owner.openTab({ type: 'client-list' });
  const rows = clients.getByRole('listitem');
  await rows.first().waitFor();
  // The ids are read once, before any name changes, because new names may reorder the list. There
  // must be at least eleven rows, one for each text.
  const ids = await clients
    .locator('[data-row]')
    .evaluateAll((all) => all.map((row) => row.getAttribute('data-row')));
  for (const [index, text] of HOSTILE.entries()) {
    database.write('profiles', { id: ids[index], first_name: text, full_name: text });
    await clients.getByText(kindOf(text)).first().waitFor();
  }
  // Measured once at the end, with all the names in the list together.
  expect(await timesPlainText()).toBeLessThan(LIMIT);
  await owner.pictures('foreign-text-clients');
});

it('shows replies of a language model at once', async () => {
  const { page, server } = owner;
  const params = { section: 'ai' };
  const settings = await owner.openTab({ type: 'settings', title: 'AI connections', params });
  await press(settings, 'Set up the chat');
  await press(page, 'Show or hide the AI chat');
  const chat = page.getByRole('complementary', { name: 'AI', exact: true });
  for (const text of HOSTILE) {
    const usage = { inputTokens: 1, outputTokens: 1, costMicroEur: 1 };
    // Replaces the answer of the round before, so each "Hello" gets the next text back.
    server.answers.set('POST /api/v2/ai-chat/completions', () => ({ text, toolCalls: [], usage }));
    await chat.getByRole('textbox').fill('Hello');
    await press(chat, 'Send');
    const reply = chat.getByRole('log').locator('> div', { hasText: kindOf(text) });
    // The earlier ones stay in view.
    expect(await timesPlainText(reply), kindOf(text)).toBeLessThan(LIMIT);
  }
  await owner.pictures('foreign-text-ai');
});
