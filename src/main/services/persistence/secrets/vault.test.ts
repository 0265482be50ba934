/*
 * Checks that an encrypted vault comes back equal, and that each altered input is refused.
 */
import { randomBytes } from 'node:crypto';
import { expect, it } from 'vitest';
import { decryptVault, encryptVault } from './vault';

const key = randomBytes(32);
const state = { key, entries: new Map([['a', 'secret']]), settled: new Set(['b']) };

it('opens only unchanged, with its key, for its service', () => {
  const file = encryptVault(state, 'tools');
  expect(decryptVault(Buffer.from(file), key, 'tools')).toEqual(state);
  expect(file).not.toContain('secret');

  const parts = JSON.parse(file);
  // A four-byte tag with correct leading bytes must fail, since a shorter tag is easier to guess.
  const shortTag = Buffer.from(parts.tag, 'base64').subarray(0, 4).toString('base64');
  const otherData = Buffer.from(parts.data, 'base64');
  // Flipping one bit is enough to break authentication.
  otherData[0] = (otherData[0] ?? 0) ^ 1;
  // Each case differs from the valid call in one respect, so no other check can hide a missing
  // one.
  const refused: [string, Uint8Array, string][] = [
    [file, key, 'other'],
    [file, randomBytes(32), 'tools'],
    [JSON.stringify({ ...parts, data: otherData.toString('base64') }), key, 'tools'],
    [JSON.stringify({ ...parts, tag: shortTag }), key, 'tools'],
    [JSON.stringify({ ...parts, v: 'vault-0' }), key, 'tools'],
  ];
  for (const [raw, withKey, service] of refused) {
    expect(() => decryptVault(Buffer.from(raw), withKey, service)).toThrow();
  }
});
