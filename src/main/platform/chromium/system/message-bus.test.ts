/*
 * Runs messageBusHangs against real Unix sockets that stay silent, answer or hang up, and against
 * addresses that lead to no socket.
 */
import { createServer, type Socket } from 'node:net';
import { join } from 'node:path';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { expect, it, onTestFinished } from 'vitest';
import { messageBusHangs } from './message-bus';

async function busThat(greets: (socket: Socket) => void): Promise<string> {
  // The space becomes %20 in the address, so the socket is only found if the code under test
  // decodes the path.
  const path = join(temporaryFolder(), 'a bus');
  const server = createServer((socket) => greets(socket.on('error', () => {})));
  onTestFinished(() => void server.close());
  await new Promise<void>((resolve) => server.listen(path, resolve));
  return `unix:path=${encodeURI(path)},guid=1`;
}

it.runIf(process.platform === 'linux')('tells a hanging bus from all others', async () => {
  const silent = await busThat(() => {});
  const ready = await busThat((socket) => socket.write('REJECTED EXTERNAL\r\n'));
  const closed = await busThat((socket) => socket.destroy());
  expect(await messageBusHangs(silent, 50)).toBe(true);
  const others = [ready, closed, 'unix:path=/nowhere', 'autolaunch:', ''];
  // These keep the full patience of ten seconds, so no short wait can blur their results.
  expect(await Promise.all(others.map((bus) => messageBusHangs(bus)))).not.toContain(true);
});
