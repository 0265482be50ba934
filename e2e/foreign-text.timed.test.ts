import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { beforeAll, expect, it, vi } from 'vitest';
import { intakeState } from '../demo/intake/intake-state';
import { signedInAs } from './support/workstation';

const ENDLESS = 100_000;
/** Each begins with what it has too much of. */
const HOSTILE = [
  `Accents${'\u0301'.repeat(ENDLESS)}`,
  `Hands 👍${'🏽'.repeat(ENDLESS)}`,
  `Joined ${'ب'.repeat(ENDLESS)}`,
  `Letters ${'A'.repeat(10_000)}`,
  `Blanks${' '.repeat(ENDLESS)}b`,
  `Cells\n\n${'|a'.repeat(500)}|\n${'|-'.repeat(500)}|\n${'|\n'.repeat(500)}`,
  `Emphasis ${'*a_'.repeat(10_000)}`,
];
const kindOf = (text: string) => /^\w+/.exec(text)?.[0] ?? '';

const owner = signedInAs('owner');
const called = vi.fn();
let address: string;

beforeAll(async () => {
  const stranger = createServer((_, response) => response.end()).listen(0, '127.0.0.1');
  stranger.on('connection', called);
  await new Promise((resolve) => stranger.once('listening', resolve));
  address = `https://127.0.0.1:${(stranger.address() as AddressInfo).port}/x`;
  return () => stranger.close();
});

/** How long the window takes to lay out all that it shows. The slower ones met a busy machine. */
const timeToLayOut = () =>
  owner.page.evaluate(() => {
    const times = Array.from({ length: 5 }, () => {
      document.body.style.display = 'none';
      document.body.getBoundingClientRect();
      document.body.style.display = '';
      const start = performance.now();
      document.body.getBoundingClientRect();
      return performance.now() - start;
    });
    return Math.min(...times);
  });

/** Screens that hold nothing endless take a tenth of it. */
const LIMIT_MS = 100;

it('shows every submission at once, and calls no address in it', async () => {
  const { submissions } = intakeState(owner.server.documents);
  const { companyId, database } = owner.server;
  const [sample] = submissions.all(companyId).filter(({ status }) => status === 'new');
  const [survey] = database.find('surveys', ({ name }) => name === 'Bewegungscheck');
  for (const text of HOSTILE) {
    submissions.put(companyId, {
      ...sample,
      id: crypto.randomUUID(),
      first_name: text,
      configuration_snapshot: survey?.configuration,
      answers: { remarks: text, history: text, video: { url: address, name: 'Befund.docx' } },
    });
  }
  const inbox = await owner.openTab({ type: 'intake-inbox', title: 'Intake inbox' });
  for (const text of HOSTILE) {
    await inbox.getByRole('button', { name: kindOf(text) }).click();
    await inbox.getByTitle(address).waitFor();
    expect(await timeToLayOut(), kindOf(text)).toBeLessThan(LIMIT_MS);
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
    database.write('chat_messages', { id: message?.id, content: text });
    database.write('profiles', { id: message?.sender_id, first_name: text, full_name: text });
    await chat.getByRole('article').getByText(kindOf(text)).waitFor();
    await chat.getByRole('heading', { name: kindOf(text) }).waitFor();
    expect(await timeToLayOut(), kindOf(text)).toBeLessThan(LIMIT_MS);
  }
  database.write('chat_messages', { id: message?.id, media_url: address, media_type: 'image' });
  await chat.getByTitle(address).waitFor();
  await owner.pictures('foreign-text-chat');
  expect(called).not.toHaveBeenCalled();
});
