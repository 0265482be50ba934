/*
 * Turns a parsed document of unknown shape into the recommendation for one product and platform.
 * The checks run from the outside in, through products, entry and version to the link, and the
 * first that fails throws.
 */
import { asRecord, isRecord } from '@shared/core/guards';
import { isReleaseVersion } from '@shared/updates/version';
import { RELEASE_HOST_URL } from './release-addresses';

export interface Recommendation {
  readonly recommendedVersion: string;
  readonly downloadUrl?: string;
}

export type PolicyPlatform = 'macos' | 'windows' | 'linux';

/**
 * Built when the module loads, so a release address that is not a valid URL makes the import
 * itself throw.
 */
const TRUSTED_HOSTS = [
  new URL(RELEASE_HOST_URL).host,
  'apps.apple.com',
  'play.google.com',
  'testflight.apple.com',
];

/** Undefined when the policy has no entry for this product and platform; throws when invalid. */
export function readUpdateRecommendation(
  document: unknown,
  app: string,
  platform: PolicyPlatform,
): Recommendation | undefined {
  if (!isRecord(document)) throw new Error('Invalid update policy');
  if (document.schemaVersion !== 1) throw new Error('Unsupported update policy');
  if (!isRecord(document.apps)) throw new Error('Invalid update products');
  const entry = asRecord(document.apps[app])[platform];
  if (entry === undefined) return undefined;
  if (!isRecord(entry)) throw new Error('Invalid update requirement');
  const { recommendedVersion, downloadUrl } = entry;
  if (!isReleaseVersion(recommendedVersion)) throw new Error('Invalid recommended version');
  if (downloadUrl === undefined) return { recommendedVersion };
  if (typeof downloadUrl !== 'string') throw new Error('Invalid update link');
  // Text that does not parse as a URL makes the constructor throw its own error.
  const { protocol, username, password, host, href } = new URL(downloadUrl);
  if (protocol !== 'https:' || username || password || !TRUSTED_HOSTS.includes(host)) {
    throw new Error('Untrusted update link');
  }
  return { recommendedVersion, downloadUrl: href };
}
