/*
 * Fetches the update policy of a channel, reads the recommendation for this platform from it and
 * keeps the text as a local copy. When fetching or reading fails, the copy goes through the same
 * reader, so an offline start still has a recommendation.
 */
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { desktop } from '../../platform/current';
import { NO_CACHE } from '../../platform/fetch-fresh';
import { writeFileAtomically } from '../atomic-file';
import { channelAddress } from './release-addresses';
import {
  type PolicyPlatform,
  type Recommendation,
  readUpdateRecommendation,
} from './update-policy';

export type RecommendationFetcher = () => Promise<Recommendation | undefined>;

const CHANNELS = ['stable', 'internal'];
const POLICY_TIMEOUT_MS = 5000;
const POLICY_PLATFORMS: Partial<Record<NodeJS.Platform, PolicyPlatform>> = {
  darwin: 'macos',
  win32: 'windows',
};

/** Reads the published policy, and its last good copy when that fails. */
export function createRecommendationFetcher(channel = 'stable'): RecommendationFetcher {
  if (!CHANNELS.includes(channel)) throw new Error('Unknown app update channel');
  const { platform, userData } = desktop().app;
  // Flavour and channel are part of the name, so their policies don't overwrite each other.
  const copy = join(userData, `update-policy-${BRAND_CONFIG.flavorId}-${channel}.json`);
  const read = (text: string) =>
    readUpdateRecommendation(JSON.parse(text), 'desktop', POLICY_PLATFORMS[platform] ?? 'linux');

  return async () => {
    try {
      const text = await fetchPolicy(`${channelAddress(channel)}/policy.json`);
      // Read before it is saved, so a text that can't be parsed does not replace the good copy. A
      // failed save is ignored, as the fresh answer is already in hand.
      const recommendation = read(text);
      await saveCopy(copy, text).catch(() => undefined);
      return recommendation;
    } catch (error) {
      // If the copy fails too, the caller gets the original error, not the one about the missing
      // file.
      return readFile(copy, 'utf8')
        .then(read)
        .catch(() => Promise.reject(error));
    }
  };
}

async function fetchPolicy(url: string): Promise<string> {
  const response = await fetch(url, {
    headers: NO_CACHE,
    redirect: 'error',
    signal: AbortSignal.timeout(POLICY_TIMEOUT_MS),
  });
  // `fetch` resolves on HTTP errors as well; throwing here is what leads to the copy.
  if (!response.ok) throw new Error(`Update policy HTTP ${response.status}`);
  return response.text();
}

/**
 * Being async, it turns even a synchronous throw into a rejection that the caller's `catch`
 * absorbs.
 */
const saveCopy = async (path: string, text: string) => writeFileAtomically(path, text);
