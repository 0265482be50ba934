/*
 * Exercises the file requests of the chat against real files in the app's data folder, with
 * dialogs and outside programs simulated. Answers for dialogs are queued before the request that
 * opens them, and an empty queue stands for a dialog closed without a choice. Beyond the answers,
 * the tests look at the disk itself: names, contents, permissions and what is left after sign-out
 * or quitting. Where a download matters, the global `fetch` is replaced and later restored.
 */
import { existsSync, mkdirSync, readFileSync, statSync, symlinkSync, writeFileSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import { asRecord } from '@shared/core/guards';
import { beforeEach, expect, it, vi } from 'vitest';
import { eachChat } from './testing/running-chat';

const chat = eachChat();

const NOT_CHOSEN = 'File path was not chosen in a file dialog';
const inFolder = (...names: string[]) => join(chat.app.desktop.app.userData, ...names);
/**
 * Gives null for a path that may be uploaded, otherwise the reason for the refusal.
 */
const refusalOf = async (path: string) =>
  (await import('../../files/issued-paths')).uploadPathError(path);

beforeEach(() => {
  // The temporary folder is moved inside the app's data folder, so that recordings and copies land
  // where the test can inspect them.
  mkdirSync(inFolder('file-cache'), { recursive: true });
  mkdirSync(inFolder('tmp'));
  chat.app.desktop.app.paths.temporary = inFolder('tmp');
});

it('keeps recordings apart and private, and removes them at sign-out', async () => {
  const save = async (verb: string, ...names: string[]) =>
    String(asRecord(await chat.get(verb, Uint8Array.of(1), ...names)).filePath);
  // With the clock held at 7, names made from the time alone would collide. The second recording
  // moves on to voice_8, while set-video_7 can keep 7 because its prefix differs. An unusable
  // extension '../' becomes weba, a long one is cut to eight letters, and the folder part of
  // '../set-video' is dropped.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(7);
  const paths = [
    await save('saveTempAudioFile', '../'),
    await save('saveTempAudioFile'),
    await save('saveTempMediaFile', 'abcdefghij', '../set-video'),
  ];
  clock.mockRestore();
  expect(paths.map((path) => basename(path))).toEqual([
    'voice_7.weba',
    'voice_8.weba',
    'set-video_7.abcdefgh',
  ]);
  // Only the owner may read and write the file, and its path is admitted for upload. The mask
  // removes the file type bits from the mode.
  for (const path of paths)
    expect([statSync(path).mode & 0o777, await refusalOf(path)]).toEqual([0o600, null]);
  await chat.app.signOut();
  // Signing out deletes the files and also withdraws the permission to upload from their paths.
  for (const path of paths)
    expect([existsSync(path), await refusalOf(path)]).toEqual([false, NOT_CHOSEN]);
});

it('leaves no recording behind on quitting', async () => {
  const { filePath } = asRecord(await chat.get('saveTempAudioFile', Uint8Array.of(1)));
  await chat.restart();
  expect(existsSync(String(filePath))).toBe(false);
});

it('admits chosen and cached files for upload, and nothing else of its own folder', async () => {
  const [secret, link, chosen] = [
    inFolder('chat-offline-queue.db'),
    inFolder('file-cache', 'ab'),
    inFolder('plan.pdf'),
  ];
  // The link lies in the cache folder but leads to a file outside it, so judging by its path alone
  // would admit it.
  symlinkSync(secret, link);
  expect(await chat.ask('openFileDialog')).toEqual({ success: false, error: 'No file selected' });
  chat.app.desktop.dialogs.opened.push([chosen]);
  await chat.get('openFileDialog');
  // In this order: chosen in the dialog, a cache path with no file behind it, a database of the
  // app itself, and the link to that database.
  const refusals = await Promise.all(
    [chosen, inFolder('file-cache', 'cd'), secret, link].map(refusalOf),
  );
  expect(refusals).toEqual([null, null, NOT_CHOSEN, NOT_CHOSEN]);
});

it('opens a private copy of a cached file, never as a program', async () => {
  writeFileSync(inFolder('file-cache', 'ab12'), 'plan');
  // The declared type is a shell script, so the copy gets the neutral ending .bin and the system
  // does not run it on opening.
  await chat.get('openCachedMedia', 'media-cache://ab12', 'application/x-sh');
  const [copy = ''] = chat.app.desktop.outside.files;
  expect([
    basename(copy),
    readFileSync(copy, 'utf8'),
    statSync(dirname(copy)).mode & 0o777,
  ]).toEqual(['ab12.bin', 'plan', 0o700]);
  expect(await chat.ask('openCachedMedia', 'media-cache://..')).toMatchObject({
    error: 'Invalid cache key',
  });
});

it('opens a file so that what is written in it is kept somewhere else, not lost', async () => {
  writeFileSync(inFolder('file-cache', 'ab12'), 'form');
  const open = () => chat.get('openCachedMedia', 'media-cache://ab12', 'text/plain');
  // The first copy is read-only, which makes an editor save changes under another name. Opening
  // again checks that this copy does not get in the way.
  await open();
  await open();
  const [copy = ''] = chat.app.desktop.outside.files;
  expect([readFileSync(copy, 'utf8'), statSync(copy).mode & 0o777]).toEqual(['form', 0o400]);
});

it("downloads under a bare name, and sends the token to the server's origin only", async () => {
  const { dialogs } = chat.app.desktop;
  const fetched = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response('x'));
  const headersFor = async (source: string) => {
    dialogs.saved.push(inFolder('saved'));
    await chat.get('downloadMedia', source, '../../.profile');
    // Picks the latest call made with a URL object, which is the download, and skips other traffic
    // that passes a plain string.
    return fetched.mock.calls.findLast(([url]) => url instanceof URL)?.[1]?.headers;
  };
  const [ours, foreign] = [await headersFor(chat.id), await headersFor('http://127.0.0.1:1/x')];
  fetched.mockRestore();
  expect(ours).toMatchObject({ Authorization: expect.stringMatching(/^Bearer ./) });
  expect(foreign).not.toHaveProperty('Authorization');
  expect(readFileSync(inFolder('saved'), 'utf8')).toBe('x');
  // Unlike temporary files, a file saved by the user gets the usual permissions: with a umask of
  // 022 that is 0o644.
  expect(statSync(inFolder('saved')).mode & 0o777).toBe(0o666 & ~process.umask());
  // The proposed name '../../.profile' loses its folders and its leading dot.
  expect(dialogs.fileQuestions[0]).toMatchObject({ proposed: 'profile' });
  expect(await chat.ask('downloadMedia', 'file:///etc/passwd')).toMatchObject({
    error: 'Only HTTP(S) URLs are allowed',
  });
});

it('saves what is on screen without a connection', async () => {
  const source = `${chat.app.server.url}/plan.pdf`;
  const fetched = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response('x'));
  // Showing the file first puts it in the cache; after that each fetch fails, so the download can
  // only succeed from there.
  await chat.app.ask('file-storage:fetch-media', source, 'chat');
  fetched.mockRejectedValue(new TypeError('fetch failed'));
  chat.app.desktop.dialogs.saved.push(inFolder('saved'));
  expect(await chat.get('downloadMedia', source)).toBe(true);
  fetched.mockRestore();
  expect(readFileSync(inFolder('saved'), 'utf8')).toBe('x');
});

it('saves the transcoded video that was played, while its original is out of reach', async () => {
  const id = chat.id;
  // The metadata names a separate address for the full video, and any other address returns the
  // content 'mp4'.
  const fetched = vi
    .spyOn(globalThis, 'fetch')
    .mockImplementation(async (address) =>
      String(address).endsWith('/meta')
        ? Response.json({ full_url: `/api/v1/media/${id}/full`, media_type: 'video' })
        : new Response('mp4'),
    );
  await chat.app.ask('file-storage:fetch-media', id, 'chat', true);
  fetched.mockRejectedValue(new TypeError('fetch failed'));
  chat.app.desktop.dialogs.saved.push(inFolder('clip'));
  expect(await chat.get('downloadMedia', id)).toBe(true);
  fetched.mockRestore();
  expect(readFileSync(inFolder('clip'), 'utf8')).toBe('mp4');
});

it('saves no attachment for an account that has signed out during the download', async () => {
  const { fetch } = globalThis;
  // The body stays open until the test closes it, which holds the download halfway. Other requests
  // go to the real `fetch`, so the sign-out can still reach the server.
  const body = new TransformStream<Uint8Array, Uint8Array>();
  const fetched = vi
    .spyOn(globalThis, 'fetch')
    .mockImplementation(async (address, init) =>
      String(address).endsWith(chat.id) ? new Response(body.readable) : fetch(address, init),
    );
  chat.app.desktop.dialogs.saved.push(inFolder('saved'));
  const saving = chat.ask('downloadMedia', chat.id);
  await vi.waitFor(() => expect(fetched).toHaveBeenCalled());
  await chat.app.signOut();
  // The download now ends normally, so only the check of the account can prevent the file from
  // being written.
  await body.writable.close();
  expect(await saving).toMatchObject({ success: false });
  expect(existsSync(inFolder('saved'))).toBe(false);
  fetched.mockRestore();
});
