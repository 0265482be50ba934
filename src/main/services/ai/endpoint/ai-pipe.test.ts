/*
 * Runs the pipe server on a real socket in a temporary folder and checks its file modes, its size
 * limit, its dropped connections and its work with the connector script. The dispatcher echoes the
 * request and fails on the string `fail`, so a good request comes back as its own JSON. The tests
 * share one server, which is closed before its folder is deleted.
 */
import { spawn } from 'node:child_process';
import { mkdirSync, mkdtempSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { text } from 'node:stream/consumers';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { startAiPipe } from './ai-pipe';

const MIB = 1024 * 1024;

describe.skipIf(process.platform === 'win32')('the local endpoint', () => {
  const home = mkdtempSync(join(tmpdir(), 'pipe-'));
  const endpoint = join(home, 'ai', 'mcp.sock');
  let server: Awaited<ReturnType<typeof startAiPipe>>;

  beforeAll(async () => {
    // Too open a folder and a plain file in the socket's place: the start has to tighten the one
    // and replace the other.
    mkdirSync(dirname(endpoint), { mode: 0o755 });
    writeFileSync(endpoint, 'left by an earlier run');
    server = await startAiPipe(endpoint, {
      async dispatch(request) {
        if (request === 'fail') throw new Error('No');
        return request;
      },
    });
  });
  afterAll(() => {
    server.close();
    rmSync(home, { recursive: true });
  });

  const ask = (text: string) =>
    new Promise<string>((resolve) => {
      let response = '';
      const socket = connect(endpoint).setEncoding('utf8');
      socket.on('data', (chunk) => {
        response += chunk;
      });
      // A drop may surface as an error. Swallowing it lets `close` resolve with what has come so
      // far.
      socket.on('error', () => {}).on('close', () => resolve(response));
      socket.write(text);
    });

  it('is private to the user', () => {
    const modes = [dirname(endpoint), endpoint].map((path) => statSync(path).mode & 0o777);
    expect(modes).toEqual([0o700, 0o600]);
  });

  // Arrives in many chunks, most of which end inside a character.
  const largest = `"${'€'.repeat(349_524)}a"\n`;

  it.each([
    ['only the first line', '1\n2\n', '1\n'],
    ['the largest request', largest, largest],
    ['nothing to one byte more', ` ${largest}`, ''],
    ['nothing to text that is not JSON', 'hello\n', ''],
    ['nothing when the dispatcher fails', '"fail"\n', ''],
  ])('returns %s', async (_, request, response) => {
    // Two quotes, 349,524 characters of three bytes, an `a` and the newline: 2 + 1,048,572 + 1 + 1
    // = 1,048,576 bytes.
    expect(Buffer.byteLength(largest)).toBe(MIB);
    expect((await ask(request)) === response).toBe(true);
  });

  it('answers every one of many requests that a connector sends at once', async () => {
    const file = join(home, 'connection.json');
    writeFileSync(file, JSON.stringify({ connectionId: 'c', endpoint, secret: 's' }));
    const connector = spawn(process.execPath, ['resources/mcp/bridge.cjs'], {
      env: { QUORVANDEL_CONNECTION_FILE: file },
    });
    // Three times the server's limit of 20 connections. The answers may come in another order, so
    // their ids are sorted.
    const ids = Array.from({ length: 60 }, (_, id) => id);
    connector.stdin.end(ids.map((id) => `{"id":${id}}\n`).join(''));
    const answers = (await text(connector.stdout)).trim().split('\n');
    expect(answers.map((line) => JSON.parse(line).message?.id).sort((a, b) => a - b)).toEqual(ids);
  });
});
