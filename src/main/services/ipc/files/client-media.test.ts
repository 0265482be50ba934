/*
 * Runs the photo requests against one signed-in main process that all tests share. The list test
 * queues prepared answers for the feed on the test server, while the photo tests replace the
 * global fetch for media addresses through serveMedia. Such a replacement stays until the next
 * serveMedia call or the final cleanup.
 */
import { randomUUID } from 'node:crypto';
import { type RunningMain, runMain } from '@main/testing/running-main';
import { asRecord } from '@shared/core/guards';
import sharp from 'sharp';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';

const FEED = 'GET /api/v2/staff/sync/body-photos';

let app: RunningMain;

beforeAll(async () => {
  app = await runMain();
  await app.signIn('trainer');
});
afterAll(async () => {
  vi.restoreAllMocks();
  await app.release();
});

const load = async (size: string, id: string = randomUUID()) =>
  asRecord(await app.ask('clientMedia:loadPhoto', id, size));

/** Lets `respond` handle the requests for media; everything else reaches the server. */
function serveMedia(respond: (id: string) => Response | Promise<Response>): void {
  // Restoring comes first, so that the fetch taken on the next line is the original and not the
  // replacement of an earlier test.
  vi.restoreAllMocks();
  const { fetch } = globalThis;
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
    const [, id] = String(url).split('/media/');
    return id ? respond(id) : fetch(url, init);
  });
}

const image = (bytes: Uint8Array | string) =>
  new Response(Buffer.from(bytes), { headers: { 'Content-Type': 'image/jpeg' } });

/**
 * The orientation is only a tag: the pixels stay width by height, and whoever decodes the picture
 * has to turn them.
 */
const photo = (width: number, height: number, orientation = 1) =>
  sharp({ create: { width, height, channels: 3, background: 'grey' } })
    .withMetadata({ orientation })
    .jpeg()
    .toBuffer();

it("lists one client's photos over all pages, newest first", async () => {
  const client = randomUUID();
  const row = (id: string, day: number, more = {}) => ({
    ...{ id, user_id: client, media_id: id, captured_at: `2026-01-0${day}T08:00:00Z` },
    ...more,
  });
  const page = (body: object) => app.server.faults.next(FEED, { answer: { status: 200, body } });
  // Over both pages, 'gone' is dropped by its later deletion and 'c' by its other user. Of the two
  // photos from day 2, 'a' must come before 'b' although it arrives later.
  page({ data: [row('gone', 3), row('old', 1), row('b', 2)], has_more: true, cursor: '1' });
  page({
    data: [row('a', 2), row('gone', 3, { deleted_at: 'now' }), row('c', 4, { user_id: 'x' })],
  });
  expect(await app.ask('clientMedia:listPhotos', client)).toMatchObject({
    data: [{ id: 'a', caption: null }, { id: 'b' }, { id: 'old' }],
  });

  // The third page returns to cursor 1. It differs from the 2 just before it, so comparing only
  // neighbouring cursors would not notice the loop.
  for (const cursor of ['1', '2', '1']) page({ data: [], has_more: true, cursor });
  expect(await app.ask('clientMedia:listPhotos', client)).toMatchObject({
    error: 'Could not load client photos: Photo pagination did not advance',
  });
});

// In the first case 2000 by 1500 shrinks by 0.24 to 480 by 360. In the second, orientation 6 swaps
// the sides to 1500 by 2000, which shrinks by 0.8 to 1200 by 1600. The third is small already and
// must not be enlarged.
it.each([
  [[2000, 1500, 1], 'thumbnail', { width: 480, height: 360 }],
  [[2000, 1500, 6], 'preview', { width: 1200, height: 1600 }],
  [[300, 200, 1], 'thumbnail', { width: 300, height: 200 }],
] as const)('scales and turns %j for a %s', async ([width, height, turn], size, expected) => {
  serveMedia(async () => image(await photo(width, height, turn)));
  const [, base64 = ''] = String((await load(size)).data).split('data:image/jpeg;base64,');
  expect(await sharp(Buffer.from(base64, 'base64')).metadata()).toMatchObject(expected);
});

const MEBIBYTE = 2 ** 20;

// The last column counts the one-mebibyte chunks pulled. Bad headers end the reading after one;
// with no declared length the excess shows only as bytes arrive, and reading stops after 26 of 40.
it.each([
  ['Unsupported photo format', { 'Content-Type': 'image/gif' }, 1],
  ['Photo is too large', { 'Content-Type': 'image/png', 'Content-Length': '99999999' }, 1],
  ['Photo is too large', { 'Content-Type': 'image/png' }, 26],
])('fails with "%s" for %j, and leaves the rest on the server', async (message, headers, read) => {
  let served = 0;
  const pull = (stream: ReadableStreamDefaultController) => {
    served += 1;
    stream.enqueue(new Uint8Array(MEBIBYTE));
    // The stream ends at 40 chunks, so a reader without a limit would fail the test by its count
    // instead of reading forever.
    if (served === 40) stream.close();
  };
  // With a high-water mark of 0 the stream is not filled ahead of demand, so served counts what
  // the reader asked for.
  serveMedia(() => new Response(new ReadableStream({ pull }, { highWaterMark: 0 }), { headers }));
  expect((await load('preview')).error).toBe(`Could not load photo: ${message}`);
  expect(served).toBe(read);
});

it('says so when a photo cannot be decoded', async () => {
  serveMedia(() => image('no picture'));
  expect((await load('preview')).error).toMatch('Photo could not be decoded');
});

it('lets a preview overtake, and returns no photo after a withdrawal', async () => {
  const bytes = await photo(8, 8);
  const requested: { id: string; respond: () => void }[] = [];
  serveMedia(
    (id) => new Promise((done) => requested.push({ id, respond: () => done(image(bytes)) })),
  );
  const previewId = randomUUID();
  const [first, ...others] = [1, 2, 3, 4].map(() => load('thumbnail'));
  others.push(load('preview', previewId));
  // Five loads are started but only three requests go out. Once the first is answered, the fourth
  // request must be the preview, though a thumbnail was queued before it.
  await expect.poll(() => requested.length).toBe(3);
  requested[0]?.respond();
  expect(await first).toMatchObject({ success: true });
  await expect.poll(() => requested[3]?.id).toBe(previewId);

  (await import('../../persistence/health/media-guard')).advanceHealthMediaGeneration();
  // This answers the requests made so far. The thumbnail still waiting has none, so it must end
  // with the same code without a reply.
  for (const { respond } of requested) respond();
  expect(await Promise.all(others)).toMatchObject(Array(4).fill({ code: 'AUTH_CONTEXT_CHANGED' }));
});
