/*
 * Finds the newest published version by reading the platform's own manifest and, if that fails or
 * names no version, the fallback.
 */
import { feedAddress, manifestName, parseLatestManifest } from '@shared/updates/manifest';

export interface LatestRelease {
  readonly version: string;
  readonly downloadUrl?: string;
}

/** Every feed has this one. Its path is the Windows package, so it only ever lends its version. */
const FALLBACK_MANIFEST = manifestName('win32');

export async function findLatestRelease(
  feedUrl: string,
  platform: NodeJS.Platform,
  fetchManifest: (url: string) => Promise<string>,
): Promise<LatestRelease> {
  const read = async (name: string) =>
    parseLatestManifest(await fetchManifest(feedAddress(feedUrl, name)));
  const name = manifestName(platform);
  // Stands when the manifest can be read but has no version; a failed read replaces it.
  let failure: unknown = new Error(`${name} carries no version`);
  try {
    const { version, path } = await read(name);
    if (version) return { version, ...(path && { downloadUrl: feedAddress(feedUrl, path) }) };
  } catch (error) {
    failure = error;
  }
  // On Windows the fallback is the manifest just tried, so it is not fetched twice. Elsewhere a
  // failed read of the fallback throws its own error.
  const { version } = name === FALLBACK_MANIFEST ? { version: '' } : await read(FALLBACK_MANIFEST);
  if (!version) throw failure;
  return { version };
}
