/*
 * Takes the trainer through the chat's views while a colleague writes from a session straight to
 * the server. It covers finding, answering, editing, recording, forwarding and broadcasting, with
 * the connection lost or a request refused along the way. The tests build on one another: the
 * conversation's id is learned in the third, and later ones use its pinned message, its answers
 * and the clip sent after it. What the page shows is compared with the server's rows. Running a
 * later test alone would find that ground missing.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Locator } from 'playwright-core';
import sharp from 'sharp';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { TestClient } from '../demo/testing/client';
import { button } from './support/controls';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');

const CHAT = '/api/v2/chat';
/**
 * Made as the file loads and removed with its contents after the last test.
 */
const folder = mkdtempSync(join(tmpdir(), 'chat-files-'));
afterAll(() => rmSync(folder, { recursive: true }));

const rows = (table: 'chat_messages' | 'chat_conversations', column: string, value: unknown) =>
  trainer.server.database.find(table, (row) => row[column] === value);
const stored = (content: string) => rows('chat_messages', 'content', content);

/**
 * Functions, so that the page is looked up at the time of use and not while the file loads, before
 * anyone is signed in.
 */
const view = () => trainer.page.getByRole('tabpanel');
const sidebar = () => trainer.page.getByRole('complementary', { name: 'Messages' });
const field = () => view().getByRole('textbox', { name: 'Write a message' });
/**
 * The last match, and by part of the text: "Notiz" means the newest of the 130 notes.
 */
const message = (text: string) => view().getByRole('article').filter({ hasText: text }).last();

/**
 * The whole height has to be inside the window. A row cut off at either edge doesn't count.
 */
const isInView = (row: Locator) =>
  row.evaluate(
    (element) =>
      element.getBoundingClientRect().top > 0 &&
      element.getBoundingClientRect().bottom < innerHeight,
  );

async function write(text: string): Promise<void> {
  await field().fill(text);
  await field().press('Enter');
}

async function act(row: Locator, action: string): Promise<void> {
  // Brings the pointer to the message first, so that its actions are there to be clicked.
  await row.hover();
  await button(row, action).click();
}

async function openConversation(name: string): Promise<void> {
  await sidebar()
    .getByRole('listitem')
    .filter({ has: trainer.page.getByTitle(name) })
    .click();
  // Waits for the heading, or the next step could still write into the conversation that was open
  // before.
  await view().getByRole('heading', { name }).waitFor();
}

/** Stands in for the system's privacy settings. The session stays open: its end would undo all grants. */
async function allowCapture(setting: 'granted' | 'denied'): Promise<void> {
  const session = await trainer.page.context().browser()?.newBrowserCDPSession();
  // The grant is tied to the page's origin, which is why the address is taken apart here.
  const { origin } = new URL(trainer.page.url());
  for (const name of ['camera', 'microphone'])
    await session?.send('Browser.setPermission', { origin, permission: { name }, setting });
}

let colleague: TestClient;
let colleagueName: string;
/**
 * Empty until the third test reads it from the tab. The helpers below need it.
 */
let conversationId: string;

/**
 * Goes to the server without passing the trainer's window, which has to learn of the message by
 * itself.
 */
const colleagueWrites = (content: string) =>
  colleague.send('POST', `${CHAT}/messages`, {
    id: crypto.randomUUID(),
    conversation_id: conversationId,
    content,
  });

/**
 * The count the server keeps for the trainer in this one conversation, or undefined while there is
 * no such row.
 */
const unread = () =>
  trainer.server.database.find(
    'chat_conversation_participants',
    (row) =>
      row.conversation_id === conversationId &&
      row.user_id === trainer.server.account('trainer').userId,
  )[0]?.unread_count;

beforeAll(async () => {
  const account = trainer.server.account('manager');
  colleague = await TestClient.signIn(trainer.server, account);
  colleagueName = account.name;
});

it("shows every kind of message, opened from the client's workspace", async () => {
  // The sender is taken from the stored message, so the test opens whichever client the demo data
  // gave it to.
  const [voice] = stored('🎤 Voice message');
  await button(await trainer.openClient(String(voice?.sender_name)), 'Write message').click();
  await button(view(), 'Play').waitFor();
  await view().getByText('Einkaufsliste.txt').waitFor();
  expect(await view().getByText('🎤').count()).toBe(0);
  await message('Hier fallen die Knie').getByText('Hier fallen').hover();
  await trainer.pictures('chat');

  await button(view(), 'Attached photo').click();
  await trainer.page.getByAltText('Photo in full size').waitFor();
  await trainer.page.keyboard.press('Escape');
  await view().getByTitle('Go to the pinned message').click();
  await trainer.pictures('chat-media');
});

it("plays a message's set video, and answers a filmed set in the chat", async () => {
  const player = trainer.page.getByRole('dialog');
  await button(view(), 'Open set video').click();
  // A width above zero means that the video's data has really been read, not just that its element
  // exists.
  await expect
    .poll(() => player.locator('video').evaluate((video: HTMLVideoElement) => video.videoWidth))
    .toBeGreaterThan(0);
  // The set is already in the chat here. The button belongs to the way in from the workspace,
  // which follows.
  expect(await button(player, 'Reply in chat').count()).toBe(0);
  await trainer.pictures('chat-set-video');
  await trainer.page.keyboard.press('Escape');

  const workspace = await trainer.openClient(String(stored('🎤 Voice message')[0]?.sender_name));
  await workspace.getByText('4 weeks', { exact: true }).click();
  await button(workspace.getByRole('region', { name: 'Activity feed' }), 'Training').click();
  await workspace.getByRole('button', { name: /^Unterkörper.*15\/16 sets/ }).click();
  await button(workspace, 'Video').click();
  await button(player, 'Reply in chat').click();
  await button(view(), 'Remove set video').waitFor();
  await trainer.pictures('chat-set-staged');
  await write('Brust hoch!');
  await button(message('Brust hoch!'), 'Open set video').waitFor();
  // The set goes out with the one message. If it stayed, the next text would carry it again.
  await button(view(), 'Remove set video').waitFor({ state: 'detached' });
  expect(stored('Brust hoch!')).toMatchObject([{ set_video_reference: { set_number: 2 } }]);
});

it('finds an old message, lands on it, replies and reacts, and sees it read', async () => {
  await button(sidebar(), 'New chat').click();
  await view().getByRole('textbox').fill(colleagueName);
  await trainer.pictures('chat-new');
  await trainer.page.keyboard.press('Enter');
  await view().getByText('No messages yet').waitFor();
  // The tab's id is a prefix of five characters followed by the conversation's id.
  conversationId = String(
    (await trainer.page.getByRole('tab', { selected: true }).getAttribute('data-tab-id'))?.slice(5),
  );
  // With the tab open, the messages that follow could count as read.
  await trainer.page.getByRole('tab', { selected: true }).getByTitle('Close tab').click();

  const conversation = button(sidebar(), new RegExp(colleagueName));
  await conversation.focus();
  await colleagueWrites('Der Schlüssel liegt im Tresor');
  // With the one before they make 131, the unread count expected further down. They also push the
  // first far beyond the 50 messages that a conversation opens with.
  for (let count = 0; count < 130; count += 1) await colleagueWrites(`Notiz ${count}`);
  await sidebar().getByText('Notiz 129').waitFor();
  // Each new message can reorder or redraw the list, and the focused entry must not lose its focus
  // over it.
  await expect
    .poll(() => conversation.evaluate((row) => row === document.activeElement))
    .toBe(true);
  await sidebar().getByRole('textbox').fill('tresor');
  await sidebar().getByText('Der Schlüssel liegt im Tresor').click();
  const old = view().getByRole('article').first();
  await expect.poll(() => old.textContent()).toContain('Tresor');
  // Being loaded isn't enough: the view has to have scrolled to the message that was searched for.
  await expect.poll(() => isInView(old)).toBe(true);

  await act(old, 'Pin');
  await act(old, 'React');
  await trainer.pictures('chat-search');
  // What was written later is far below, where nobody has seen it.
  expect(unread()).toBe(131);
  await trainer.page.getByRole('menuitemcheckbox', { name: '🔥' }).press('Enter');
  await old.getByRole('button', { name: '🔥', pressed: true }).waitFor();
  // The message's actions go away with the focus, and must not take it back.
  await field().click();
  // Typed to whatever has the focus, not to the field, since that is the very thing in question.
  await trainer.page.keyboard.type('D');
  expect(await field().inputValue()).toBe('D');
  await field().clear();
  await act(old, 'Reply');
  // The spy is in place before the first letter, as the signal goes out during the writing.
  const typing = vi.spyOn(trainer.server.broker, 'publish');
  // Key by key, as someone writing would; fill would set the text in one go.
  await field().pressSequentially('Danke!');
  await expect.poll(() => JSON.stringify(typing.mock.calls)).toContain('typing');
  await field().press('Enter');
  await expect
    .poll(() => stored('Danke!'))
    .toMatchObject([{ reply_to_id: stored('Der Schlüssel liegt im Tresor')[0]?.id }]);
  await expect.poll(() => isInView(message('Danke!'))).toBe(true);
  // Sending has taken the view from the old message to the end, so everything in between is read.
  await expect.poll(unread).toBe(0);

  await colleague.send('POST', `${CHAT}/conversations/${conversationId}/read`);
  await message('Danke!').getByRole('img', { name: 'Read' }).waitFor();
  await colleague.send('POST', `${CHAT}/conversations/${conversationId}/typing`, {
    action: 'start',
  });
  await view().getByText(`${colleagueName} is typing`).waitFor();
  // The list would otherwise stay narrowed to the search, and later tests look for other
  // conversations in it.
  await button(sidebar(), 'Clear').click();
});

it('goes from an alert to its message, wherever the conversation was left', async () => {
  // Leaves the view at the old message, so that the new one is out of sight when the alert is
  // followed.
  await view().getByTitle('Go to the pinned message').click();
  await expect.poll(() => isInView(view().getByRole('article').first())).toBe(true);
  await openConversation('Lauftreff');
  await colleagueWrites('Bist du da?');
  await button(trainer.page, /^Notices/)
    .last()
    .click();
  // The list of conversations shows the message as well.
  const alerts = trainer.page.getByRole('dialog', { name: 'Notices' });
  await button(alerts, /Bist du da/).click();
  // The conversation must open at the message and not at the place where it was left.
  await expect.poll(() => isInView(message('Bist du da?'))).toBe(true);
  await expect.poll(unread).toBe(0);
});

it('keeps an edit out of other conversations, and the place while history loads', async () => {
  await field().pressSequentially('Entwurf');
  await act(message('Danke!'), 'Edit');
  // Once too often, which would mix in what was written before.
  await trainer.page.keyboard.type('!');
  // The first undo takes away the exclamation mark typed last, and the two after it may change
  // nothing. Redo brings it back, the second redo has nothing left, and the last undo ends at
  // "Danke!" again.
  for (const key of ['z', 'z', 'z', 'y', 'y', 'z'])
    await trainer.page.keyboard.press(`ControlOrMeta+${key}`);
  expect(await field().inputValue()).toBe('Danke!');
  await openConversation('Lauftreff');
  // The edit is still open in the other conversation. This has to become a message of its own and
  // not overwrite the one being edited.
  await write('Bis Sonntag');
  await expect.poll(() => stored('Bis Sonntag')).toHaveLength(1);
  await openConversation(colleagueName);
  await field().fill('Vielen Dank!');
  // Down without up, because the key is still held when the edit is saved and the draft returns to
  // the field.
  await trainer.page.keyboard.down('Enter');
  await expect.poll(() => field().inputValue()).toBe('Entwurf');
  // Held, which would send the draft as well.
  await trainer.page.keyboard.down('Enter');
  await trainer.page.keyboard.up('Enter');
  expect(await field().inputValue()).toBe('Entwurf');
  expect(stored('Vielen Dank!')).toHaveLength(1);
  await field().clear();

  await trainer.page.getByRole('tab', { selected: true }).getByTitle('Close tab').click();
  await openConversation(colleagueName);
  // The reopened tab starts with the newest 50, and scrolling to the top adds another 50.
  await expect.poll(() => view().getByRole('article').count()).toBe(50);
  await view().getByTitle('Go to the pinned message').getByText('Tresor').waitFor();
  await message('Vielen Dank!').getByText('Der Schlüssel liegt im Tresor').waitFor();
  // A handle stays with this very element. A locator for the first row would point to an older one
  // as soon as history is loaded.
  const oldest = await view().getByRole('article').first().elementHandle();
  // Lets two frames pass, scrolls to the top and returns the row's position before older messages
  // push in above it.
  const top = await oldest?.evaluate(async (row) => {
    await new Promise(requestAnimationFrame);
    await new Promise(requestAnimationFrame);
    row.closest('[role="log"]')?.parentElement?.scrollTo(0, 0);
    return row.getBoundingClientRect().top;
  });
  await expect.poll(() => view().getByRole('article').count()).toBe(100);
  // The row may move by less than three pixels, though 50 others now stand above it.
  expect(Math.abs(Number((await oldest?.boundingBox())?.y) - Number(top))).toBeLessThan(3);
});

it('offline, queues texts and keeps a recording until it can be sent', async () => {
  await trainer.server.goOffline();
  for (const text of ['Im Zug', 'Gleich da']) {
    await write(text);
    await message(text).getByRole('img', { name: 'Sending' }).waitFor();
  }
  // The recording is made as an answer, so that the reference has to outlast the failed attempt as
  // well.
  await act(message('Notiz'), 'Reply');
  await button(view(), 'Record a voice message').click();
  const recorder = view().getByRole('region', { name: 'Voice recorder' });
  // Waits until there is at least one second of sound to send.
  await recorder.getByText(/0:0[1-9]/).waitFor();
  await button(recorder, 'Stop recording').click();
  await button(recorder, 'Send').click();
  await view().getByRole('alert').waitFor();
  await trainer.pictures('chat-offline');
  await trainer.page.getByRole('tab', { selected: true }).getByTitle('Close tab').click();
  // Cancelling must keep both the tab and the recording, which is sent from the same recorder
  // below.
  await button(trainer.page.getByRole('alertdialog'), 'Cancel').click();

  await trainer.server.goOnline();
  await button(recorder, 'Send').click();
  await recorder.waitFor({ state: 'detached' });
  // Sorted, because the order in which the three arrive is left open here. Capitals come before
  // small letters, which puts "audio" last. A recording without words is listed by its kind.
  await expect
    .poll(() =>
      rows('chat_messages', 'conversation_id', conversationId)
        .slice(-3)
        .map((row) => row.content || row.media_type)
        .sort(),
    )
    .toEqual(['Gleich da', 'Im Zug', 'audio']);
  // Two in all: neither text was sent twice when the connection came back.
  expect([...stored('Im Zug'), ...stored('Gleich da')]).toHaveLength(2);
  const [answer] = rows('chat_messages', 'conversation_id', conversationId).slice(-1);
  expect(answer?.reply_to_id).toEqual(expect.any(String));
  await expect.poll(() => view().getByRole('img', { name: 'Sending' }).count()).toBe(0);
});

it('sends a picture, a PDF and a clip, which a second window shows and plays', async () => {
  const [picture, pdf] = [join(folder, 'Teller.png'), join(folder, 'Plan.pdf')];
  // The width of 600 is looked for again in the second window, as proof that the picture itself
  // was loaded there.
  await sharp({ create: { width: 600, height: 200, channels: 3, background: '#3fa37a' } }).toFile(
    picture,
  );
  writeFileSync(pdf, '%PDF-1.4\n%%EOF\n');
  const dialog = vi.spyOn(trainer.app.desktop.dialogs, 'open');
  for (const path of [picture, pdf]) {
    // Answers for the system's file dialog, which no test can operate. Each answer holds for one
    // opening, so it is set anew per file.
    dialog.mockResolvedValueOnce([path]);
    await button(view(), 'Send a file').click();
  }
  await view().getByText('Plan.pdf').waitFor();
  // An unfinished text, which has to be in the field unchanged after the clip is sent.
  await field().fill('Noch nicht fertig');
  await allowCapture('denied');
  await button(view(), 'Record a video message').click();
  await view().getByText('A video needs a camera and a microphone.').waitFor();
  await allowCapture('granted');
  await button(view(), 'Try again').click();
  await button(view(), 'Start recording').click();
  // Two seconds at the least, so that there is something to play later.
  await view()
    .getByRole('timer')
    .getByText(/0:0[2-9]/)
    .waitFor();
  await button(view(), 'Stop recording').click();
  await button(view(), 'Record again').waitFor();
  await trainer.pictures('chat-video-recorder');
  expect(await button(view(), 'Go to the newest message').count()).toBe(0);
  await button(view(), 'Send').click();
  await expect.poll(() => field().inputValue()).toBe('Noch nicht fertig');
  await field().clear();

  // Has to listen before the tab is detached, or the new window could slip by.
  const opening = trainer.page.context().waitForEvent('page');
  await trainer.page.evaluate(
    `desktopApi.detachTab('second', 'chat-conversation', ${JSON.stringify({ conversationId })})`,
  );
  const second = await opening;
  await second.getByText('Plan.pdf').waitFor();
  await expect
    .poll(() =>
      second
        .getByAltText('Attached photo')
        .evaluate((image: HTMLImageElement) => image.naturalWidth),
    )
    .toBe(600);
  const clip = second.locator('video');
  await clip.evaluate((video: HTMLVideoElement) => video.play());
  // Time that moves on shows the clip playing, which a visible player alone wouldn't.
  await expect
    .poll(() => clip.evaluate((video: HTMLVideoElement) => video.currentTime))
    .toBeGreaterThan(0);
  await second.getByRole('button', { name: 'Play', exact: true }).click();
  // The browser notes which ranges were played; one range means that the sound has started.
  await expect
    .poll(() => second.locator('audio').evaluate((audio: HTMLAudioElement) => audio.played.length))
    .toBe(1);
  await trainer.app.picture(second, 'chat-second-window');
  await second.close();
});

it('hands back what was written offline and refused, until it is discarded', async () => {
  await openConversation(colleagueName);
  await trainer.server.goOffline();
  await write('Bitte nüchtern kommen');
  await message('Bitte nüchtern kommen').getByRole('img', { name: 'Sending' }).waitFor();
  // Set while still offline, so the first attempt after the reconnection meets the refusal.
  trainer.server.faults.next(`POST ${CHAT}/messages`, { answer: { status: 422 } });
  await trainer.server.goOnline();
  const notice = trainer.page.getByRole('status').filter({ hasText: 'Bitte nüchtern kommen' });
  await notice.getByText(`Message · ${colleagueName}`).waitFor({ timeout: 60_000 });
  // The list marks the conversation too, and discarding the message has to clear both places.
  const marks = sidebar().getByRole('img', { name: 'Not sent' });
  await marks.waitFor();
  await trainer.pictures('chat-not-sent');
  await button(view(), 'Discard').click();
  const question = trainer.page.getByRole('alertdialog').filter({ hasText: 'It was not sent.' });
  await button(question, 'Delete').click();
  for (const gone of [notice, marks]) await gone.waitFor({ state: 'detached' });
});

it('keeps a refused message for another try, and forwards it', async () => {
  await openConversation(colleagueName);
  trainer.server.faults.next(`POST ${CHAT}/messages`, { answer: { status: 422 } });
  await write('Zweiter Versuch');
  await button(view(), 'Send again').waitFor();
  await trainer.page.getByRole('tab', { selected: true }).getByTitle('Close tab').click();
  // The refused message still hangs on this tab, so closing it asks first; cancelling keeps the
  // message for the retry.
  await button(trainer.page.getByRole('alertdialog'), 'Cancel').click();
  await button(view(), 'Send again').press('Enter');
  await message('Zweiter Versuch').getByRole('img', { name: 'Sent', exact: true }).waitFor();
  // The retry goes on with the same message instead of adding a second one beside it.
  expect(await view().getByRole('article').filter({ hasText: 'Zweiter Versuch' }).count()).toBe(1);

  // A phone sends a clip and its words as one message.
  const id = stored('Zweiter Versuch')[0]?.id;
  // Borrows the clip that an earlier test sent, the newest video in the table.
  const media_id = rows('chat_messages', 'media_type', 'video').at(-1)?.media_id;
  trainer.server.database.write('chat_messages', { id, media_id, media_type: 'video' });
  await message('Zweiter Versuch').locator('video').waitFor();
  await act(message('Zweiter Versuch'), 'Forward');
  const dialog = trainer.page.getByRole('dialog');
  await dialog.getByText('Video', { exact: true }).waitFor();
  for (const name of ['Lauftreff', 'Team Nordhang'])
    await dialog.getByRole('checkbox', { name }).check();
  await trainer.pictures('chat-forward');
  // Only the next request is refused, which is the one to Lauftreff. The other conversation must
  // get its copy all the same.
  trainer.server.faults.next(`POST ${CHAT}/messages`, { answer: { status: 422 } });
  await button(dialog, 'Forward').click();
  await trainer.page.getByText('Not forwarded to: Lauftreff').waitFor();
  // The original and the one copy that went through.
  expect(stored('Zweiter Versuch')).toHaveLength(2);
});

it("creates a group, mentions a member, can't leave as its last admin, and sees it deleted", async () => {
  await button(sidebar(), 'New group').click();
  await view().getByLabel('Group name').fill('Wettkampf');
  await view().getByRole('checkbox', { name: colleagueName }).check();
  await trainer.pictures('chat-create-group');
  await button(view(), 'Create group').click();
  // An @ and two letters are enough to bring up the list of members.
  await field().pressSequentially(`Hallo @${colleagueName.slice(0, 2)}`);
  await trainer.page.getByRole('option', { name: colleagueName }).waitFor();
  // Held a little too long, which would send the message with the chosen name as its end.
  for (const _ of 'ab') await trainer.page.keyboard.down('Enter');
  await trainer.page.keyboard.up('Enter');
  await field().pressSequentially('!');
  await field().press('Enter');
  // The space before the exclamation mark was not typed: it comes with the chosen name. The
  // mention is stored by id, next to the text.
  await expect
    .poll(() => stored(`Hallo @${colleagueName} !`))
    .toMatchObject([{ mentioned_user_ids: [trainer.idOf(colleagueName)] }]);
  const group = `${CHAT}/conversations/${rows('chat_conversations', 'title', 'Wettkampf')[0]?.id}`;

  // Someone must have read the message before there is a name to show under "Read by".
  await colleague.send('POST', `${group}/read`);
  await act(message('Hallo'), 'Read by');
  await trainer.page.getByRole('dialog').getByText(colleagueName).waitFor();
  await trainer.page.keyboard.press('Escape');
  await button(view(), 'Group info').click();
  await button(view(), 'Leave group').click();
  await button(trainer.page.getByRole('alertdialog'), 'Leave group').click();
  // Leaving has to fail here, as the group would be left without an admin.
  await trainer.page.getByText('You are the only admin left.').waitFor();
  await trainer.pictures('chat-group');

  await button(view(), `Make ${colleagueName} an admin`).click();
  await button(view(), `Remove admin rights from ${colleagueName}`).waitFor();
  // Both waits are begun before the deletion is sent, so a notice that soon fades can't be missed.
  await Promise.all([
    // It may have gone by the time that the tab has.
    trainer.page
      .locator('[data-sonner-toast]')
      .getByText('This conversation was deleted')
      .waitFor(),
    trainer.page.getByRole('tab', { name: 'Chat: Wettkampf' }).waitFor({ state: 'detached' }),
    colleague.send('DELETE', group),
  ]);

  // The id is the last 36 characters of the path, the length of a UUID.
  const params = { conversationId: group.slice(-36) };
  // Opening the deleted conversation again must explain itself rather than show an empty chat.
  const restored = await trainer.openTab({ type: 'chat-conversation', params });
  await restored.getByText('This conversation was deleted').waitFor();
});

it("isn't held up by a long message without a single space", async () => {
  await openConversation(colleagueName);
  await colleagueWrites('A'.repeat(100_000));
  // Laid out with kerning, it stops the window for half a minute.
  await message('AAA').waitFor({ timeout: 12_000 });
});

it('broadcasts to three clients, and keeps only the skipped one selected', async () => {
  await button(sidebar(), 'Broadcast').click();
  const box = (name: string) => view().getByRole('checkbox', { name });
  const skipped = 'Felix Seidel';
  for (const name of ['Aylin Krämer', skipped, 'Konstantin Möller']) await box(name).check();
  // The server will skip this one client, named by id, and deliver to the other two.
  trainer.server.broadcastFaults.next(trainer.idOf(skipped), {
    status: 'skipped',
    error_code: 'not_coached',
  });
  await view().getByLabel('Message').fill('Am Montag bleibt das Studio zu.');
  await button(view(), 'Send broadcast').click();
  await button(
    trainer.page.getByRole('alertdialog', { name: 'Send to 3 clients?' }),
    'Send',
  ).click();

  const outcomes = view().getByRole('region', { name: 'Delivery' }).getByRole('listitem');
  // The first entry reads without spaces because the text of its parts is joined as it stands. The
  // skipped client comes before the two deliveries.
  await expect
    .poll(() => outcomes.allTextContents())
    .toEqual([
      `${skipped}You don’t coach this clientSkipped`,
      expect.stringMatching(/Sent$/),
      expect.stringMatching(/Sent$/),
    ]);
  expect(await view().getByRole('checkbox', { checked: true }).count()).toBe(1);
  const body = view().getByLabel('Message');
  // The focus must come back to the text once the question is closed, so that keyboard users don't
  // lose their place.
  await expect.poll(() => body.evaluate((area) => area === document.activeElement)).toBe(true);
  // The skipped client stays ticked for another try, while one who has the message can't be chosen
  // again.
  expect([await box(skipped).isChecked(), await box('Aylin Krämer').isDisabled()]).toEqual([
    true,
    true,
  ]);
  // Three were chosen and one was skipped, which leaves two rows.
  expect(stored('Am Montag bleibt das Studio zu.')).toHaveLength(2);
  await trainer.pictures('chat-broadcast');

  await openConversation('Lauftreff');
  // Comes last, as the names by which the tests above find things are English.
  await trainer.setLanguage('de');
  await trainer.app.picture(trainer.page, 'chat-german');
});
