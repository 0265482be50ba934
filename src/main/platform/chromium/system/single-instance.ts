import { createHash } from 'node:crypto';
import { chmodSync, mkdirSync, rmSync, truncateSync } from 'node:fs';
import { connect, createServer, type Server } from 'node:net';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { setTimeout as wait } from 'node:timers/promises';
import { logger } from '@main/logger';
import { isText, parseJson } from '@shared/core/guards';
import type { Release } from '@shared/core/release';
import Database from 'better-sqlite3-multiple-ciphers';

const HAND_OVER_ATTEMPTS = 20;
const HAND_OVER_PAUSE_MS = 100;
/** A hung instance never responds. */
const HAND_OVER_TIMEOUT_MS = 2000;

/**
 * Locks a folder for this process. Null when another one has it already; that one has then received
 * our arguments.
 */
export async function holdInstance(
  folder: string,
  args: readonly string[],
  onLaunch: (args: readonly string[]) => void,
): Promise<Release | null> {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  closeToOthers(folder);
  const address = instanceAddress(folder);
  const unlock = lock(join(folder, 'instance.lock'));
  if (unlock) {
    const server = await listen(address, onLaunch).catch((error: unknown) => {
      // Later launches will just exit without focusing a window.
      logger.warn('[Desktop] Second launches cannot be heard:', error);
      return null;
    });
    return () => {
      server?.close();
      unlock();
    };
  }
  // The other one may have got the lock a moment ago and not be listening yet.
  for (let attempt = 0; attempt < HAND_OVER_ATTEMPTS; attempt += 1) {
    if (await handOver(address, args)) return null;
    await wait(HAND_OVER_PAUSE_MS);
  }
  logger.warn(
    '[Desktop] The application already runs, but does not respond. End it to start anew.',
  );
  return null;
}

/** The folder may already exist: other users must not read its files or connect to its socket. */
function closeToOthers(folder: string): void {
  try {
    chmodSync(folder, 0o700);
  } catch (error) {
    // Some file systems have no owners.
    logger.warn('[Desktop] The data folder cannot be closed to other users:', error);
  }
}

/**
 * Node.js itself has no file locks that end with their process; the database engine does. Its
 * file stays empty.
 */
function lock(file: string): Release | null {
  const database = new Database(file, { timeout: 0 });
  try {
    database.exec('BEGIN EXCLUSIVE');
    return () => void database.close();
  } catch (error) {
    database.close();
    const code = error instanceof Database.SqliteError ? error.code : '';
    if (code === 'SQLITE_BUSY') return null;
    if (code !== 'SQLITE_NOTADB') throw error;
  }
  // A crash of the machine can leave anything in a file. Emptied, not replaced: an existing lock
  // stays valid.
  truncateSync(file);
  return lock(file);
}

/** A socket below the folder; Windows has pipes, which all share one name space. */
function instanceAddress(folder: string): string {
  if (process.platform !== 'win32') return join(folder, 'instance.sock');
  const name = createHash('sha256').update(folder.toLowerCase()).digest('hex').slice(0, 32);
  return `\\\\.\\pipe\\quorvandel-${name}`;
}

function listen(address: string, onLaunch: (args: readonly string[]) => void): Promise<Server> {
  // A stale socket of a killed process; we hold the lock, so nothing listens on it.
  if (process.platform !== 'win32') rmSync(address, { force: true });
  const server = createServer({ allowHalfOpen: true }, (socket) => {
    const chunks: Buffer[] = [];
    socket.on('error', () => socket.destroy());
    socket.on('data', (chunk) => chunks.push(chunk));
    socket.on('end', () => {
      socket.end('received');
      onLaunch(parseArguments(Buffer.concat(chunks).toString()));
    });
  });
  return new Promise((resolve, reject) => {
    server.once('error', reject);
    server.listen(address, () => {
      server.unref();
      resolve(server);
    });
  });
}

/** True when the running instance has taken the arguments. */
function handOver(address: string, args: readonly string[]): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = connect({ path: address, allowHalfOpen: true }, () => {
      socket.end(JSON.stringify(args));
    });
    socket.setTimeout(HAND_OVER_TIMEOUT_MS, () => socket.destroy());
    text(socket).then(
      (reply) => resolve(reply === 'received'),
      () => resolve(false),
    );
  });
}

function parseArguments(message: string): readonly string[] {
  const args = parseJson(message);
  return Array.isArray(args) ? args.filter(isText) : [];
}
