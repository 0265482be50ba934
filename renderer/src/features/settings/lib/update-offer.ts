/*
 * Decides from an update status which version to announce, where it can be had and which sentence
 * tells of it. Both other exports build on noticeVersion: updateAddress compares its result with
 * the recommended version, and callers pass it to updateMessage.
 */
import type { UpdateCheckStatus } from '@shared/bridge/members/updates';
import { versionIsOlder } from '@shared/updates/version';
import type { TFunction } from 'i18next';

/** The higher of the feed's version and the recommended one, unless the feed's installs itself. */
export function noticeVersion(status: UpdateCheckStatus | undefined): string | null {
  if (!status) return null;
  const { canInstall, currentVersion, latestVersion, outdated, recommendedVersion } = status;
  const recommended = (outdated && !canInstall && recommendedVersion) || null;
  if (!latestVersion || !versionIsOlder(currentVersion, latestVersion)) return recommended;
  // With 1.0.0 running and 1.2.0 in the feed, a recommended 1.1.0 yields 1.2.0 and a recommended
  // 1.3.0 yields itself. A tie goes to the recommendation.
  return recommended && !versionIsOlder(recommended, latestVersion) ? recommended : latestVersion;
}

/** Where that version is: the policy may still recommend, and link to, the running one. */
export function updateAddress(status: UpdateCheckStatus): string | undefined {
  const { outdated, recommendedVersion, recommendedDownloadUrl, downloadUrl } = status;
  const recommended = outdated ? recommendedDownloadUrl : undefined;
  const isAnnounced = noticeVersion(status) === recommendedVersion;
  // The address that belongs to the announced version comes first, the other one is the fallback.
  return isAnnounced ? (recommended ?? downloadUrl) : (downloadUrl ?? recommended);
}

export function updateMessage(update: UpdateCheckStatus, version: string, t: TFunction): string {
  const { percent = 0, folder } = update;
  return t(messageKey(update), { version, percent: Math.round(percent), folder });
}

/**
 * The progress of a download is tested first, as canInstall may hold during it too.
 */
function messageKey({ status, canInstall, downloadUrl }: UpdateCheckStatus) {
  if (status === 'update-downloaded') return 'settings.about.downloaded';
  if (status === 'downloading') return 'settings.about.downloading';
  if (canInstall) return 'settings.about.updateAvailable';
  return downloadUrl
    ? 'settings.about.updateAvailableManual'
    : 'settings.about.updateAvailableNoLink';
}
