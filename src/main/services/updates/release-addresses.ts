import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { feedAddress } from '@shared/updates/manifest';

const otherHost = process.env.QUORVANDEL_RELEASE_URL;

export const RELEASE_HOST_URL = otherHost || BRAND_CONFIG.releaseHostUrl;

export const channelAddress = (channel: string) =>
  feedAddress(RELEASE_HOST_URL, `app-updates/${BRAND_CONFIG.flavorId}/${channel}`);

/** A checkout isn't updated from the feed, so it reads none unless it is given a host. */
export function updateFeedUrl(packaged: boolean): string | undefined {
  if (otherHost) return channelAddress('stable');
  return packaged ? BRAND_CONFIG.updateFeedUrl : undefined;
}
