/*
 * Serves local connectors over a socket: bytes are collected up to the first newline, parsed as
 * JSON and handed to the protocol, whose result goes back before the socket is ended. Too many
 * bytes, a timeout, bad JSON or a failing dispatch destroy the socket, so the other side then sees
 * a closed connection and no error text.
 */
import { once } from 'node:events';
import { chmodSync, rmSync } from 'node:fs';
import { createServer, type Server, type Socket } from 'node:net';
import { dirname } from 'node:path';
import { makePrivateFolder } from '../../../platform/socket-address';

const MAX_CONNECTIONS = 20;
/** Of everything received, the newline included. */
const MAX_REQUEST_BYTES = 1024 * 1024;
const REQUEST_TIMEOUT_MS = 30_000;
const DISPATCH_TIMEOUT_MS = 120_000;
const NEWLINE = 0x0a;

export interface PipeProtocol {
  dispatch(request: unknown): Promise<unknown>;
}

/** Listens for connectors: one line of JSON in, one line out, one request per connection. */
export async function startAiPipe(endpoint: string, protocol: PipeProtocol): Promise<Server> {
  const isSocketFile = process.platform !== 'win32';
  if (isSocketFile) {
    makePrivateFolder(dirname(endpoint));
    // A file left at this path would make `listen` fail with EADDRINUSE.
    rmSync(endpoint, { force: true });
  }
  const server = createServer((socket) => serve(socket, protocol));
  server.maxConnections = MAX_CONNECTIONS;
  await once(server.listen(endpoint), 'listening');
  // Without a listener Node would throw a later server error as an uncaught exception.
  server.on('error', () => {});
  if (isSocketFile) chmodSync(endpoint, 0o600);
  return server;
}

function serve(socket: Socket, protocol: PipeProtocol): void {
  const drop = () => socket.destroy();
  // Kept as bytes until the line is whole: a chunk can end inside a character.
  const chunks: Buffer[] = [];
  let received = 0;

  async function respond(line: string): Promise<void> {
    const request: unknown = JSON.parse(line);
    // The socket is silent while the dispatcher works, so the shorter limit for receiving would
    // cut off slow requests.
    socket.setTimeout(DISPATCH_TIMEOUT_MS);
    const response = await protocol.dispatch(request);
    if (!socket.destroyed) socket.end(`${JSON.stringify(response)}\n`);
  }

  function receive(chunk: Buffer): void {
    received += chunk.length;
    if (received > MAX_REQUEST_BYTES) return void drop();
    const end = chunk.indexOf(NEWLINE);
    chunks.push(end < 0 ? chunk : chunk.subarray(0, end));
    if (end < 0) return;
    // Further lines are ignored from here on, so a connection can't start a second dispatch.
    socket.off('data', receive);
    respond(Buffer.concat(chunks).toString('utf8')).catch(drop);
  }

  socket.setTimeout(REQUEST_TIMEOUT_MS).on('timeout', drop).on('error', drop).on('data', receive);
}
