import { createHash } from 'node:crypto';
import { chmodSync, mkdirSync, rmSync, truncateSync } from 'node:fs';
import { connect, createServer, type Server } from 'node:net';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { setTimeout as wait } from 'node:timers/promises';
import { logger } from '@main/logger';
import { isText, parseJson } from '@shared/core/guards';
import type { Release } from '@shared/core/release';
import { compareVersions } from '@shared/updates/version';
import Database from 'better-sqlite3-multiple-ciphers';
import type { InstanceHold } from '../../desktop';
import { socketAddress } from '../../socket-address';

/** On a busy machine, as at a login, an instance that is starting takes seconds to respond. */
const PATIENCE_MS = 8_000;
const PAUSE_MS = 100;

/** Returns false while this instance is quitting: whoever has launched another wants that one. */
export type LaunchListener = (args: readonly string[]) => boolean;

const QUITTING = 'quitting';

/** Locks a folder for this process, unless another one has it already. */
export async function holdInstance(
  folder: string,
  version: string,
  args: readonly string[],
  onLaunch: LaunchListener,
): Promise<Release | Exclude<InstanceHold, 'held'>> {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  closeToOthers(folder);
  let silentSince = performance.now();
  for (;;) {
    const unlock = lock(join(folder, 'instance.lock'));
    if (unlock) {
      const server = await listen(folder, version, onLaunch).catch((error: unknown) => {
        // Later launches will only report that this instance doesn't respond.
        logger.warn('[Desktop] Second launches cannot be heard:', error);
        return null;
      });
      return () => {
        server?.close();
        unlock();
      };
    }
    const reply = await handOver(folder, args);
    if (reply === QUITTING) silentSince = performance.now();
    else if (reply) return compareVersions(reply, version) < 0 ? 'older' : 'received';
    // One that has only just got the lock may not be listening yet.
    else if (performance.now() - silentSince > PATIENCE_MS) return 'frozen';
    await wait(PAUSE_MS);
  }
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

function instanceAddress(folder: string): string {
  const digest = createHash('sha256').update(folder.toLowerCase()).digest('hex').slice(0, 16);
  return socketAddress(folder, 'instance.sock', `quorvandel-${digest}`);
}

async function listen(folder: string, version: string, onLaunch: LaunchListener): Promise<Server> {
  const address = instanceAddress(folder);
  // A stale socket of a killed process; we hold the lock, so nothing listens on it.
  if (process.platform !== 'win32') rmSync(address, { force: true });
  const server = createServer({ allowHalfOpen: true }, (socket) => {
    const chunks: Buffer[] = [];
    socket.on('error', () => socket.destroy());
    socket.on('data', (chunk) => chunks.push(chunk));
    socket.on('end', () => {
      const isReceived = onLaunch(parseArguments(Buffer.concat(chunks).toString()));
      socket.end(isReceived ? version : QUITTING);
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

/** The running instance replies with its version. Null when it can't be reached. */
async function handOver(folder: string, args: readonly string[]): Promise<string | null> {
  try {
    const path = instanceAddress(folder);
    const socket = connect({ path, allowHalfOpen: true }, () => socket.end(JSON.stringify(args)));
    socket.setTimeout(PATIENCE_MS, () => socket.destroy());
    return await text(socket);
  } catch {
    return null;
  }
}

function parseArguments(message: string): readonly string[] {
  const args = parseJson(message);
  return Array.isArray(args) ? args.filter(isText) : [];
}
