/*
 * Issues, checks and withdraws the secret by which a connector proves its connection. A check
 * hashes the given secret and compares that with the stored hash, so the connection file isn't
 * read for it. The account and the file are both named after the connection id, which lets the
 * removal of all secrets work from the file names alone.
 */
import { createHash, randomBytes, timingSafeEqual } from 'node:crypto';
import { chmodSync, existsSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { basename, dirname } from 'node:path';
import { makePrivateFolder } from '../../../platform/socket-address';
import {
  deletePassword,
  getPassword,
  KEYCHAIN_SERVICE_NAME,
  setPassword,
} from '../../persistence/secrets/credential-store';
import { aiFolder, connectionFilePath, endpointAddress } from './endpoint-paths';

const accountOf = (connectionId: string) => `ai-connection-${connectionId}`;
const secretHash = (secret: string) => createHash('sha256').update(secret).digest();

/** The secret itself is only in the connection file; the credential store gets its hash. */
export async function issueSecret(connectionId: string): Promise<void> {
  const secret = randomBytes(32).toString('base64url');
  const hash = secretHash(secret).toString('hex');
  await setPassword(KEYCHAIN_SERVICE_NAME, accountOf(connectionId), hash);
  const file = connectionFilePath(connectionId);
  makePrivateFolder(dirname(file));
  const content = JSON.stringify({ connectionId, endpoint: endpointAddress(), secret });
  writeFileSync(file, content, { mode: 0o600 });
  // `mode` counts only when the file is created; one that was already there would keep its old
  // mode.
  chmodSync(file, 0o600);
}

export async function isSecretOf(connectionId: string, secret: string): Promise<boolean> {
  const stored = await getPassword(KEYCHAIN_SERVICE_NAME, accountOf(connectionId));
  const [expected, given] = [Buffer.from(stored ?? '', 'hex'), secretHash(secret)];
  // `timingSafeEqual` throws when the lengths differ, so a stored value that doesn't decode to 32
  // bytes is turned down first.
  return expected.length === given.length && timingSafeEqual(expected, given);
}

export async function withdrawSecret(connectionId: string): Promise<void> {
  await deletePassword(KEYCHAIN_SERVICE_NAME, accountOf(connectionId));
}

/** Connections are wiped with the account's mirror, so their secrets must not stay behind. */
export async function removeAllSecrets(): Promise<void> {
  if (!existsSync(aiFolder())) return;
  for (const file of readdirSync(aiFolder()).filter((name) => name.endsWith('.json'))) {
    const connectionId = basename(file, '.json');
    // The hash goes first: if that fails, the file is still there to give its id to a later run.
    await withdrawSecret(connectionId);
    rmSync(connectionFilePath(connectionId), { force: true });
  }
}
