import { createHash } from 'node:crypto';
import { mkdirSync, renameSync, rmSync } from 'node:fs';
import { connect, createServer, type Server } from 'node:net';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import type { Release } from '../desktop';

const ATTEMPTS = 5;

/**
 * Holds a folder for this process. Null when another one has it already; that one has then
 * received our arguments.
 */
export async function holdInstance(
  folder: string,
  args: readonly string[],
  onLaunch: (args: readonly string[]) => void,
): Promise<Release | null> {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  const address = instanceAddress(folder);
  for (let attempt = 0; attempt < ATTEMPTS; attempt += 1) {
    const server = await listen(address, onLaunch);
    if (server) return () => void server.close();
    if (await handOver(address, args)) return null;
    // Nobody answers there: a process was ended before it could clean up.
    const leftover = takeAside(address);
    if (!leftover) continue;
    if (await handOver(leftover, args)) {
      // Meanwhile a third process had taken the place, and it lives.
      renameSync(leftover, address);
      return null;
    }
    rmSync(leftover, { force: true });
  }
  throw new Error(`Another process blocks ${folder}`);
}

/** A socket below the folder; Windows has pipes, which all share one name space. */
function instanceAddress(folder: string): string {
  if (process.platform !== 'win32') return join(folder, 'instance.sock');
  const name = createHash('sha256').update(folder.toLowerCase()).digest('hex').slice(0, 32);
  return `\\\\.\\pipe\\quorvandel-${name}`;
}

function listen(
  address: string,
  onLaunch: (args: readonly string[]) => void,
): Promise<Server | null> {
  return new Promise((resolve, reject) => {
    const server = createServer({ allowHalfOpen: true }, (socket) => {
      socket.on('error', () => socket.destroy());
      text(socket).then(
        (message) => {
          socket.end('received');
          onLaunch(parseArguments(message));
        },
        () => socket.destroy(),
      );
    });
    server.once('error', (error: NodeJS.ErrnoException) => {
      if (error.code === 'EADDRINUSE') resolve(null);
      else reject(error);
    });
    server.listen(address, () => {
      server.unref();
      resolve(server);
    });
  });
}

/** True when a living instance has taken the arguments. */
function handOver(address: string, args: readonly string[]): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = connect({ path: address, allowHalfOpen: true }, () => {
      socket.end(JSON.stringify(args));
    });
    socket.once('error', () => resolve(false));
    text(socket).then(
      (answer) => resolve(answer === 'received'),
      () => resolve(false),
    );
  });
}

function parseArguments(message: string): readonly string[] {
  try {
    const args: unknown = JSON.parse(message);
    return Array.isArray(args) ? args.filter((arg) => typeof arg === 'string') : [];
  } catch {
    return [];
  }
}

/** Of several processes that find it, only one gets it. */
function takeAside(address: string): string | null {
  const aside = `${address}.${process.pid}`;
  try {
    renameSync(address, aside);
    return aside;
  } catch {
    return null;
  }
}
