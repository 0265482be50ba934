/*
 * Runs the file requests of a started main process against a test server, from the file dialog
 * through upload, download and media fetch to the cache folder on disk. The tests share one `app`,
 * signed in once as a trainer, so cached files and changed paths carry over from one test to the
 * next. The order at the end counts: the offline test replaces `app` with a restarted one, and the
 * last test signs the trainer out.
 */
import {
  mkdirSync,
  readdirSync,
  readFileSync,
  symlinkSync,
  truncateSync,
  writeFileSync,
} from 'node:fs';
import { join } from 'node:path';
import { type RunningMain, runMain } from '@main/testing/running-main';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { CHAT_MAX_ATTACHMENT_BYTES } from '@shared/chat/media';
import { asRecord } from '@shared/core/guards';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';

const MEDIA = 'GET /api/v1/media/:id';
const UPLOAD = 'POST /api/v2/media/upload';

let app: RunningMain;

beforeAll(async () => {
  app = await runMain();
  await app.signIn('trainer');
});
// Restores the clock even when a test that fakes it fails halfway; otherwise the later tests would
// wait on timers that stand still.
afterEach(() => vi.useRealTimers());
afterAll(() => app.release());

const ask = async (name: string, ...args: unknown[]) =>
  asRecord(await app.ask(`file-storage:${name}`, ...args));
const cacheFolder = () => join(app.desktop.app.userData, 'file-cache');
const statusOf = async (address: unknown) => (await app.desktop.fetch(String(address))).status;

/**
 * Chooses the file through the real `select-file` request, because an upload refuses a path that
 * no dialog has returned. The content names the file, so `a.png` holds `Bytes of a.png` and can be
 * recognised after a download.
 */
async function pick(name: string): Promise<string> {
  const path = join(temporaryFolder(), name);
  writeFileSync(path, `Bytes of ${name}`);
  vi.spyOn(app.desktop.dialogs, 'open').mockResolvedValueOnce([path]);
  expect(await ask('select-file')).toEqual({ success: true, data: [path] });
  return path;
}

const upload = async (name: string) =>
  String(asRecord((await ask('upload-via-server', await pick(name))).data).id);

/**
 * Lets the next `times` requests to a route wait until the returned function is called. They share
 * one promise, so a single call frees them together. The promise runs its callback at once, which
 * is why `release` is already the real one on return. Clearing the journal makes later counts
 * start here.
 */
function hold(route: typeof MEDIA | typeof UPLOAD, times = 1) {
  let release = () => {};
  const before = new Promise<void>((resolve) => {
    release = resolve;
  });
  app.server.journal.clear();
  app.server.faults.next(route, { before }, times);
  return release;
}

it('uploads a picked file and saves it twice without replacing anything', async () => {
  const downloads = temporaryFolder();
  app.desktop.app.paths.downloads = downloads;
  // Quotes and capitals have to survive the upload, and `.PDF` still has to be recognised as a
  // PDF.
  const { data } = await ask('upload-via-server', await pick('Plan "neu".PDF'));
  expect(data).toMatchObject({ filename: 'Plan "neu".PDF', mime_type: 'application/pdf' });
  const handle = { id: asRecord(data).id };
  await ask('download', handle, 'Plan.pdf');
  // The second copy comes from the cache.
  await ask('download', handle);
  expect(await ask('check-cached', handle.id)).toMatchObject({ data: true });
  // `Plan.pdf` is taken by the first download, so this one gets a number instead of replacing it.
  expect(await ask('download', handle, 'Plan.pdf')).toEqual({
    success: true,
    data: join(downloads, 'Plan (2).pdf'),
  });
  // Three downloads leave two files: the one without a name puts nothing into this folder.
  const saved = readdirSync(downloads).map((name) => readFileSync(join(downloads, name), 'utf8'));
  expect(saved).toEqual(Array(2).fill('Bytes of Plan "neu".PDF'));
});

it('takes only what the windows can show for a picture, and sends no empty file', async () => {
  // Picks a file under a filter for jpg, png and `others`. The result is the refusal's text, or
  // the type under which the file was uploaded.
  const choose = async (name: string, bytes: string, ...others: string[]) => {
    const filters = [{ name: 'Pictures', extensions: ['jpg', 'png', ...others] }];
    const path = join(temporaryFolder(), name);
    // Latin-1 writes one byte per character. As UTF-8, `\xff` would become two bytes and the
    // signature would be broken.
    writeFileSync(path, bytes, 'latin1');
    // The test dialog hands out this path whatever the filters say, so a refusal must come from
    // `select-file` itself.
    app.desktop.dialogs.opened.push([path]);
    const { error } = await ask('select-file', { filters });
    if (error) return error;
    return asRecord((await ask('upload-via-server', path)).data).mime_type;
  };
  const OTHER_KIND = 'Not one of the possible kinds: jpg, png';
  // The same JPEG bytes come with a right, an unusual, a missing and a wrong extension. The
  // content decides, not the name.
  for (const name of ['a.JPG', 'saved from a browser.jfif', 'from a scanner', 'renamed.png'])
    expect(await choose(name, '\xff\xd8\xff\xe0'), name).toBe('image/jpeg');
  // HEIC content is refused under either name. The message lists the extensions of the filter in
  // their order, so allowing svg adds it at the end.
  expect(await choose('phone.jpg', '\0\0\0\x18ftypheic')).toBe(OTHER_KIND);
  expect(await choose('phone.heic', '\0\0\0\x18ftypheic')).toBe(OTHER_KIND);
  expect(await choose('phone.heic', '\0\0\0\x18ftypheic', 'svg')).toBe(`${OTHER_KIND}, svg`);
  // An SVG can be picked where the filter allows it, but goes up as plain bytes and not as a
  // picture.
  expect(await choose('logo.svg', '<svg/>', 'svg')).toBe('application/octet-stream');
  // A QuickTime file may begin with a `wide` atom in place of `ftyp`. Its length of 8 covers four
  // bytes of length and four of name.
  expect(await choose('squat.MOV', '\0\0\0\x08wide', 'mov')).toBe('video/quicktime');

  const empty = await pick('empty.pdf');
  // Emptied only after it was picked, so the upload itself has to notice.
  truncateSync(empty);
  expect(await ask('upload-via-server', empty)).toMatchObject({ error: 'File is empty' });
});

it('uploads a file although the connection breaks off twice meanwhile', async () => {
  // One attempt breaks before the server's answer and one within it. The single request below
  // still succeeds, so the repeating happens in the main process.
  app.server.faults.next(UPLOAD, { before: 'cut' });
  app.server.faults.next(UPLOAD, { body: 'cut' });
  // The hyphen tells a real id from `undefined`, the text that `String` makes of a missing one.
  expect(await upload('a.png')).toMatch(/-/);
});

it('uploads for a user without a company', async () => {
  const { mainSdkService } = await import('../../sdk/main-sdk-service');
  const company = vi.spyOn(mainSdkService, 'getCompanyId').mockReturnValue(null);
  // The page's context has to match the session, so both name no company. A context that differs
  // is refused, as a later test shows.
  const page = { userId: app.server.account('trainer').userId, companyId: null };
  const response = await ask('upload-via-server', await pick('me.png'), undefined, page);
  // Restored before the expectation, so that a failure here does not leave the later tests without
  // a company.
  company.mockRestore();
  expect(response).toMatchObject({ success: true });
});

it('gives up an upload to a server that hangs', async () => {
  const path = await pick('plan.pdf');
  app.server.journal.clear();
  app.server.faults.next(UPLOAD, { before: 'silence' });
  // Faked after the file is picked, and for `setTimeout` alone, so that the rest of the process
  // runs as usual.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const uploading = ask('upload-via-server', path);
  // The request must have reached the server before the clock is moved, or the time limit might
  // not be running yet.
  await vi.waitFor(() => expect(app.server.journal.of(UPLOAD)).toHaveLength(1));
  vi.advanceTimersByTime(31_000);
  expect(await uploading).toMatchObject({ success: false });
});

it("fetches from another host only what the team has linked, and without the user's token", async () => {
  const fetched = vi.spyOn(globalThis, 'fetch');
  // Besides a plain foreign host, the list has hosts that merely begin with the server's address
  // or a video site's name, and a text that is no full address. Comparing by prefix would let the
  // middle two through.
  for (const address of [
    'https://stranger.example/a.png',
    `${app.server.url}.stranger.example/a.png`,
    'https://img.youtube.com.stranger.example/vi/a',
    'a.png',
  ]) {
    const refusal = { success: false, status: 403, code: 'FOREIGN_ADDRESS' };
    expect(await ask('fetch-media', address, 'chat'), address).toMatchObject(refusal);
    expect(await ask('fetch-media', address, 'chat', true), address).toMatchObject(refusal);
  }
  expect(fetched).not.toHaveBeenCalled();

  // Builds a new response for each call, because a body can be read only once.
  fetched.mockImplementation(async () => new Response('picture'));
  const picture = await ask('fetch-media', 'https://stranger.example/a.png', 'team');
  const video = await ask('fetch-media', 'https://stranger.example/a.mp4', 'team', true);
  const requests = fetched.mock.calls.map(([url, options]) => [String(url), options?.headers]);
  fetched.mockRestore();
  for (const { data } of [picture, video]) expect(await statusOf(data)).toBe(200);
  // Compares all the headers, so an added `Authorization` would fail here.
  expect(requests).toEqual([
    ['https://stranger.example/a.png', { 'User-Agent': expect.any(String) }],
    ['https://stranger.example/a.mp4', { 'User-Agent': expect.any(String) }],
  ]);
});

// The number says how many requests may go out: one for https, none for plain http or for a text
// without a host.
it.each([
  // Only the server's own 401 is about the token.
  ['https://stranger.example/private.png', 1],
  ['http://stranger.example/a.png', 0],
  ['a.png', 0],
])('asks once at most for a linked picture that nobody can have: %s', async (address, count) => {
  // A foreign 401 must not lead to a renewed token and a second try. The page gets 403 instead.
  const refuse = async () => new Response(null, { status: 401 });
  const fetched = vi.spyOn(globalThis, 'fetch').mockImplementation(refuse);
  const answer = await ask('fetch-media', address, 'team');
  const requests = fetched.mock.calls.map(([url]) => String(url));
  fetched.mockRestore();
  expect(requests).toEqual(Array(count).fill(address));
  // Pages repeat what has no status, or 401.
  expect(answer).toMatchObject({ success: false, status: 403 });
});

it('refuses paths and ids that a page may not use', async () => {
  const [downloads, elsewhere] = [temporaryFolder(), temporaryFolder()];
  // `elsewhere` is a temporary folder too, so the permitted temporary path is narrowed to
  // `downloads` to keep it outside.
  Object.assign(app.desktop.app.paths, { downloads, temporary: downloads });
  // By its text `link/new/file` lies within the downloads. Only following the link shows that it
  // leads out, although `new` does not exist yet.
  symlinkSync(elsewhere, join(downloads, 'link'));
  mkdirSync(join(elsewhere, 'a'));
  const large = await pick('large.zip');
  // Truncating to a greater length extends the file, here to one byte above the limit.
  truncateSync(large, CHAT_MAX_ATTACHMENT_BYTES + 1);
  const outside = 'Save path is outside permitted directories';
  const stranger = { userId: app.server.account('trainer').userId, companyId: 'another' };
  // Where two things are wrong, the expected text fixes the order of the checks: the too large
  // file is refused for its context or thumbnail first, and for its size only when those fit.
  // `COM3` is a device name on Windows and so cannot serve as a file name.
  const cases = [
    [['download', { id: 'a' }, 'link/new/file'], outside],
    [['download', { id: 'a' }, '../file'], outside],
    [['download', { id: 'a' }, join(app.desktop.app.userData, 'browser', 'file')], outside],
    [['download', { id: 'COM3' }], 'Invalid media ID'],
    [['download', { id: '../a' }], 'Invalid media ID'],
    [['upload-via-server', join(elsewhere, 'a')], 'File path was not chosen in a file dialog'],
    [['upload-via-server', large], 'File is too large. Maximum upload size is 45 MiB.'],
    [['upload-via-server', large, undefined, stranger], 'Upload context changed'],
    [['upload-via-server', large, 'never issued'], 'Thumbnail context changed'],
    [['get-presigned-url', 'a/b'], 'Object storage is not configured'],
  ] as const;
  for (const [[name, ...args], error] of cases) {
    expect(await ask(name, ...args)).toMatchObject({ success: false, error });
  }
});

// The page sees the most telling part of the body: a code, the message of a detail, or the trimmed
// text. An empty body leaves just the status.
it.each([
  [{ error: { code: 'MEDIA_TYPE' } }, 'MEDIA_TYPE'],
  [{ details: [{ message: 'No such type' }] }, 'No such type'],
  [' Bad gateway\n', 'Bad gateway'],
  ['', 'Upload failed: 500'],
])('describes the refused upload %j', async (body, error) => {
  app.server.faults.next(UPLOAD, { answer: { status: 500, body } });
  expect(await ask('upload-via-server', await pick('a'))).toEqual({ success: false, error });
});

it('fetches eight media at once, and each only once for a category', async () => {
  const ids: string[] = [];
  for (let n = 0; n < 9; n += 1) ids.push(await upload(`${n}.png`));
  // Set up after the nine uploads. Eight fetches are held at the server, so the ninth has to wait
  // for a free place.
  const release = hold(MEDIA, 8);
  const fetches = Promise.all(ids.map((id) => ask('fetch-media', id, 'chat')));
  await app.server.journal.arrived(MEDIA, 8);
  // A further round trip gives a ninth request the time to show up, if one were sent.
  await ask('get-cache-stats');
  expect(app.server.journal.of(MEDIA)).toHaveLength(8);
  release();
  const [first] = await fetches;
  expect(await ask('fetch-media', ids[0], 'chat')).toEqual(first);
  // Eight held fetches and the ninth make nine; the repeated one was answered from the cache.
  expect(app.server.journal.of(MEDIA)).toHaveLength(9);
  expect(await ask('fetch-media', ids[0], 'profile')).not.toEqual(first);
  expect(await ask('fetch-media', crypto.randomUUID(), 'chat')).toMatchObject({ status: 404 });
});

it('keeps no empty picture, and fetches a damaged one anew when asked', async () => {
  const id = await upload('damaged.png');
  const show = (refresh = false) => ask('fetch-media', id, 'exercise', false, refresh);
  // An empty answer with status 200 counts as a failure and is not kept, so the next call fetches
  // properly.
  app.server.faults.next(MEDIA, { answer: { status: 200, body: '' } });
  expect(await show()).toMatchObject({ success: false });
  const { data } = await show();
  // The host part of a medium's address is the name of its file in the cache folder.
  const path = join(cacheFolder(), new URL(String(data)).host);
  writeFileSync(path, '');
  // The address stays the same after a refresh, so a page can go on using it while the file behind
  // it is replaced.
  expect(await show(true)).toEqual({ success: true, data });
  expect(readFileSync(path, 'utf8')).toBe('Bytes of damaged.png');
});

it('refuses and deletes a cached medium when the client withdraws consent', async () => {
  const { database } = app.server;
  const photo_media_id = await upload('meal.png');
  const user_id = app.server.account('client').userId;
  const company_id = app.server.companyId;
  // This row is what ties the picture to the client's nutrition data. It has to be synced before
  // the consent can be applied to it.
  database.write('nutrition_entries', { user_id, company_id, photo_media_id });
  const { sdkSyncService } = await import('../../sync/sdk-sync-service');
  await sdkSyncService.syncSingleTable('nutrition_entries');
  const { data: address } = await ask('fetch-media', photo_media_id, 'default');
  expect(await statusOf(address)).toBe(200);

  const revoked_at = new Date().toISOString();
  database.write('health_data_consent', {
    user_id,
    company_id,
    category: 'media_nutrition',
    revoked_at,
  });
  await sdkSyncService.syncSingleTable('health_data_consent');
  // The cached file is removed some time after the sync call returns, hence the polling.
  await expect.poll(() => statusOf(address)).toBe(403);
  expect(readdirSync(cacheFolder())).not.toContain(new URL(String(address)).host);
  const refused = { success: false, error: 'Health media withdrawn' };
  // The withdrawal also bars a new download by id, not just the cached address.
  expect(await ask('download', { id: photo_media_id })).toMatchObject(refused);
});

it('shows pictures and plays transcoded videos after an offline restart with an expired token', async () => {
  const [picture, video, original] = [
    await upload('a.png'),
    await upload('b.mp4'),
    await upload('c.mp4'),
  ];
  const play = (id: string, refresh = false) => ask('fetch-media', id, 'chat', true, refresh);
  const { states } = app.server.media;
  states.set(video, { processing: 'processing' });
  expect(await play(video)).toMatchObject({ success: false, code: 'MEDIA_PROCESSING' });
  // `video` now has a transcoded variant while `original` has none. Both play online, but only the
  // first is expected to survive the restart.
  states.set(video, { hasFullVariant: true });
  states.set(original, {});
  const before = [await ask('fetch-media', picture, 'profile'), await play(video)];
  expect(await play(original)).toMatchObject({ success: true });

  await app.server.goOffline();
  // Moves the date on by 24 × 60 × 60 × 1000 ms, one day, so that the token has expired. Timers
  // stay real, and the clock goes on from there.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 86_400_000, shouldAdvanceTime: true });
  app = await runMain(app);
  await app.shown('window');
  // Even a refresh falls back to the cached video while the server cannot be reached.
  expect([await ask('fetch-media', picture, 'profile'), await play(video, true)]).toEqual(before);
  expect(await statusOf(before[1]?.data)).toBe(200);
  expect(await play(original)).toEqual({ success: false, error: 'fetch failed' });
  // The next test uses the same server and needs it online.
  await app.server.goOnline();
});

it('leaves nothing in the cache after a sign-out, not even what was on its way', async () => {
  const id = await upload('late.png');
  const path = await pick('late.txt');
  // Held only now, because the upload of `late.png` above would otherwise be caught as well.
  const releases = [hold(MEDIA), hold(UPLOAD)];
  const late = Promise.all([ask('fetch-media', id, 'chat'), ask('upload-via-server', path)]);
  // Both requests must be under way before the sign-out, or they would be refused at the start and
  // prove nothing about late answers.
  await app.server.journal.arrived(MEDIA);
  await app.server.journal.arrived(UPLOAD);
  await app.signOut();
  for (const release of releases) release();
  expect(await late).toMatchObject([
    { error: 'Identity changed' },
    { code: 'UPLOAD_CONTEXT_CHANGED' },
  ]);
  expect(readdirSync(cacheFolder())).toEqual([]);
});
