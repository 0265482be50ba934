/*
 * Checks with two local servers which way a request takes: each answers with its own text, so the
 * text names the route.
 */
import { once } from 'node:events';
import http from 'node:http';
import { type AddressInfo, connect } from 'node:net';
import { expect, it, onTestFinished } from 'vitest';
import { followProxySettings } from './follow-proxy-settings';

/** Serves this text, and to whoever asks for a tunnel, wherever to, as well. */
async function serve(text: string): Promise<string> {
  const server = http.createServer((_request, response) => response.end(text));
  // A tunnel leads back to this same server whatever its target, so the proxy's text comes back
  // for tunnelled requests too.
  server.on('connect', (_request, socket) => {
    const { port } = server.address() as AddressInfo;
    socket.write('HTTP/1.1 200 OK\r\n\r\n');
    socket.pipe(connect(port, '127.0.0.1')).pipe(socket);
  });
  onTestFinished(() => void server.closeAllConnections());
  onTestFinished(() => void server.close());
  await once(server.listen(0, '127.0.0.1'), 'listening');
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
}

// Skipped where Node's `http` has no `setGlobalProxyFromEnv`.
it.runIf('setGlobalProxyFromEnv' in http)(
  'reaches other machines through the proxy, and this one without it',
  async () => {
    const [proxy, local] = [await serve('through the proxy'), await serve('direct')];
    // `NO_PROXY` doesn't list this machine, yet the second address has to be reached directly.
    followProxySettings({ HTTP_PROXY: proxy, NO_PROXY: 'intranet.invalid' });
    const read = async (url: string) => (await fetch(url)).text();
    expect([await read('http://coaching.invalid/'), await read(local)]).toEqual([
      'through the proxy',
      'direct',
    ]);
    // Names under `.invalid` never resolve, so without the proxy this one has to fail.
    await expect(read('http://intranet.invalid/')).rejects.toThrow();
    // An unusable address must not throw.
    followProxySettings({ HTTP_PROXY: 'no address' });
  },
);
