import { createPublicKey, type KeyObject, sign, verify } from 'node:crypto';

/**
 * What the publisher vouches for. Signing more than the digest keeps a feed from passing off an
 * old package as a new version, or one of another flavour or machine as ours.
 */
export interface PackageClaim {
  readonly flavorId: string;
  readonly version: string;
  readonly size: number;
  /** SHA-512 of the archive, in base64. */
  readonly digest: string;
}

const statement = ({ flavorId, version, size, digest }: PackageClaim) =>
  Buffer.from(JSON.stringify([flavorId, process.platform, process.arch, version, size, digest]));

export const signPackage = (claim: PackageClaim, privateKey: KeyObject): string =>
  sign(null, statement(claim), privateKey).toString('base64');

export const isSignedBy = (publicKey: string, claim: PackageClaim, signature: string): boolean =>
  verify(null, statement(claim), createPublicKey(publicKey), Buffer.from(signature, 'base64'));
