/*
 * Turns passwords into salted scrypt keys and checks passwords against them. Both ways go through
 * `derive`, which gives the same key for the same password and salt. Hashing does not check the
 * length; callers run `assertPassword` first.
 */
import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { Refusal } from '../http/refusal';

/**
 * Neither this nor `COST` is stored with a hash, so after a change of either, hashes made before
 * no longer fit.
 */
const KEY_BYTES = 32;
/** A quarter of the usual cost: every start of the demo hashes the passwords of a whole company. */
const COST = { N: 4096 };

export interface PasswordHash {
  readonly salt: string;
  readonly key: string;
}

const derive = (password: string, salt: Buffer): Promise<Buffer> =>
  new Promise((resolve, reject) =>
    scrypt(password, salt, KEY_BYTES, COST, (error, key) => (error ? reject(error) : resolve(key))),
  );

export async function hashPassword(password: string): Promise<PasswordHash> {
  // A new salt each time gives equal passwords different keys.
  const salt = randomBytes(16);
  const key = await derive(password, salt);
  return { salt: salt.toString('base64'), key: key.toString('base64') };
}

export async function passwordFits(password: string, hash: PasswordHash): Promise<boolean> {
  const key = await derive(password, Buffer.from(hash.salt, 'base64'));
  return timingSafeEqual(key, Buffer.from(hash.key, 'base64'));
}

const PASSWORD_LENGTH = { least: 8, most: 128 };

export const assertPassword = (password: string): string => {
  const { least, most } = PASSWORD_LENGTH;
  // Both limits are included: 8 and 128 characters pass, 7 and 129 are refused.
  if (password.length >= least && password.length <= most) return password;
  throw new Refusal(422, 'AUTH_PASSWORD_LENGTH', `A password has ${least} to ${most} characters`);
};
