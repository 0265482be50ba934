/*
 * Converts a service's secrets to and from a JSON text whose content is encrypted and
 * authenticated with AES-256-GCM. Format marker, IV and tag stay readable around the ciphertext,
 * because decryption needs them first. The key is never written; the caller supplies it again for
 * reading.
 */
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { asArray, asRecord, isRecord, isText, parseJson } from '@shared/core/guards';

const VAULT_FORMAT = 'vault-1';
const VAULT_CIPHER = 'aes-256-gcm';
const IV_BYTES = 12;
/**
 * Given to both directions, so that a tag of another length is rejected instead of being accepted
 * as a weaker one.
 */
const TAG = { authTagLength: 16 };

/** The secrets of one service, to be kept in a file of their own. */
export interface VaultState {
  /** 32 bytes. */
  readonly key: Uint8Array;
  readonly entries: ReadonlyMap<string, string>;
  readonly settled: ReadonlySet<string>;
}

/** Binds a file to its service: under any other it does not decrypt. */
const vaultAad = (service: string) => Buffer.from(`${VAULT_FORMAT}\n${service}`, 'utf8');

export function encryptVault(state: VaultState, service: string): string {
  // Drawn anew for each call: reusing an IV under the same key breaks GCM's protection.
  const iv = randomBytes(IV_BYTES);
  const cipher = createCipheriv(VAULT_CIPHER, state.key, iv, TAG).setAAD(vaultAad(service));
  const content = JSON.stringify({
    entries: Object.fromEntries(state.entries),
    settled: [...state.settled],
  });
  // The tag exists only after `final()`, so this has to come before `getAuthTag()`.
  const data = Buffer.concat([cipher.update(content, 'utf8'), cipher.final()]);
  return JSON.stringify({
    v: VAULT_FORMAT,
    iv: iv.toString('base64'),
    tag: cipher.getAuthTag().toString('base64'),
    data: data.toString('base64'),
  });
}

/** Throws for another key or service and for every changed byte. */
export function decryptVault(raw: Uint8Array, key: Uint8Array, service: string): VaultState {
  const { iv, tag, data } = parseVault(Buffer.from(raw).toString('utf8'));
  // `final()` verifies the tag and throws on a mismatch, so no content is parsed before it has
  // proved genuine.
  const decipher = createDecipheriv(VAULT_CIPHER, key, iv, TAG)
    .setAAD(vaultAad(service))
    .setAuthTag(tag);
  const content = parseJson(
    Buffer.concat([decipher.update(data), decipher.final()]).toString('utf8'),
  );
  if (!isRecord(content)) throw new Error('unknown secrets file content');
  const { entries, settled } = content;
  // Entries and settled items that are not text are dropped without an error.
  return {
    key,
    entries: new Map(Object.entries(asRecord(entries)).filter(isTextEntry)),
    settled: new Set(asArray(settled).filter(isText)),
  };
}

/**
 * Checks the outer shape only; whether the values are genuine is settled by decryption.
 */
function parseVault(text: string) {
  const file: unknown = JSON.parse(text);
  if (
    !isRecord(file) ||
    file.v !== VAULT_FORMAT ||
    !isText(file.iv) ||
    !isText(file.tag) ||
    !isText(file.data)
  ) {
    throw new Error('unknown secrets file format');
  }
  return {
    iv: Buffer.from(file.iv, 'base64'),
    tag: Buffer.from(file.tag, 'base64'),
    data: Buffer.from(file.data, 'base64'),
  };
}

const isTextEntry = (entry: [string, unknown]): entry is [string, string] => isText(entry[1]);
