/*
 * Runs uploads, downloads and signing against a demo server that is started afresh for each test,
 * with the company's owner signed in. The tests also steer the server from inside: they set a
 * medium's state, create people directly and queue an answer at the storage host, then check what
 * comes back over HTTP.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type DemoServer, startDemoServer } from '../server';
import { TestClient } from '../testing/client';
import { secureGet } from '../testing/secure-get';

let server: DemoServer;
let owner: TestClient;

beforeEach(async () => {
  server = await startDemoServer();
  owner = await TestClient.signIn(server, server.account('owner'));
});
afterEach(() => server.close());

async function upload(bytes: Uint8Array<ArrayBuffer>, type: string) {
  const form = new FormData();
  form.set('file', new File([bytes], 'lift.mp4', { type }));
  // No Content-Type here: fetch derives it from the form, with the boundary that the server needs
  // to split the parts.
  const headers = { Authorization: `Bearer ${owner.token}`, 'X-Media-Purpose': 'company' };
  const address = `${server.url}/api/v2/media/upload`;
  return fetch(address, { method: 'POST', headers, body: form });
}

test('an uploaded file comes back unchanged, to its own company only', async () => {
  // Multiplying by 7 runs through all 256 byte values before it repeats (index 37 gives 259 % 256
  // = 3), so bytes mangled by a text conversion would show.
  const bytes = Uint8Array.from({ length: 70_000 }, (_, index) => (index * 7) % 256);
  const medium = await (await upload(bytes, 'video/mp4')).json();
  expect(medium).toMatchObject({ filename: 'lift.mp4', size: 70_000, media_type: 'video' });

  const headers = { Authorization: `Bearer ${owner.token}` };
  const answer = await fetch(medium.url, { headers });
  expect(answer.headers.get('content-type')).toBe('video/mp4');
  expect(new Uint8Array(await answer.arrayBuffer())).toEqual(bytes);

  const stranger = { email: 'owner@elsewhere.example', password: 'a long password' };
  await server.people.create({ ...stranger, companyId: crypto.randomUUID(), roles: ['owner'] });
  const outside = await TestClient.signIn(server, stranger);
  expect((await outside.get(`/api/v1/media/${medium.id}`)).status).toBe(404);

  // Without this state the clip would already count as completed, as an uploaded video has a
  // transcoding time of 0.
  server.media.states.set(medium.id, { processing: 'processing' });
  const meta = await owner.get(`/api/v1/media/${medium.id}/meta`);
  expect(meta.body).toMatchObject({ processing_status: 'processing' });
  server.media.states.set(medium.id, { refused: 410 });
  expect((await owner.get(`/api/v1/media/${medium.id}`)).status).toBe(410);
});

test('a stored object opens only under the address that the server signs for its company', async () => {
  const { storage } = server;
  await storage.host.open();
  const { id } = await (await upload(new TextEncoder().encode('a picture'), 'image/png')).json();
  const address = storage.addressOf(id);
  const signing = `${server.url}/api/v1/media/signed?url=${encodeURIComponent(address)}`;
  // The redirect is not followed, so that its Location can be read and opened separately.
  const sign = ({ token }: TestClient) =>
    fetch(signing, { headers: { Authorization: `Bearer ${token}` }, redirect: 'manual' });

  const signed = (await sign(owner)).headers.get('location') ?? '';
  expect(await secureGet(storage.host, signed)).toMatchObject({ status: 200, text: 'a picture' });
  expect((await secureGet(storage.host, address)).status).toBe(403);
  const other = await (await upload(new Uint8Array([1]), 'image/png')).json();
  // The signature depends on the id, so the one made for the first picture does not fit the
  // second.
  expect((await secureGet(storage.host, signed.replace(id, other.id))).status).toBe(403);

  const stranger = { email: 'owner@elsewhere.example', password: 'a long password' };
  await server.people.create({ ...stranger, companyId: crypto.randomUUID(), roles: ['owner'] });
  expect((await sign(await TestClient.signIn(server, stranger))).status).toBe(404);

  // A refusal is applied when an address is signed; the storage handler itself looks only at the
  // signature and the file.
  server.media.states.set(id, { refused: 403 });
  expect((await sign(owner)).status).toBe(403);

  // Following this leaves TLS.
  const answer = { status: 302, headers: { Location: server.url } };
  storage.host.faults.next('GET /media/:id', { answer });
  expect((await secureGet(storage.host, signed)).headers.location).toBe(server.url);
});
