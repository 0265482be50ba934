/*
 * Builds the application's single update service from the running platform, its feed address and
 * its policy fetcher. Creation waits for the first call, and later calls share that instance with
 * its timers, its check under way and its downloaded state.
 */
import { desktop } from '../../platform/current';
import { fetchManifest } from '../../platform/fetch-fresh';
import { broadcast } from '../broadcast';
import { AutoUpdaterService } from './auto-updater-service';
import { macBundleIsSigned } from './mac-signature';
import { createRecommendationFetcher } from './recommendation-fetcher';
import { updateFeedUrl } from './release-addresses';

let service: AutoUpdaterService | undefined;

export function autoUpdater(): AutoUpdaterService {
  service ??= createAutoUpdaterService();
  return service;
}

function createAutoUpdaterService(): AutoUpdaterService {
  const { app, updater } = desktop();
  return new AutoUpdaterService({
    fetchRecommendation: createRecommendationFetcher(),
    platform: app.platform,
    feedUrl: updateFeedUrl(app.packaged),
    currentVersion: app.version,
    folder: updater?.folder,
    isSignedBuild: () => macBundleIsSigned(process.execPath),
    loadUpdater() {
      // Thrown inside a check, so it surfaces as an `error` status and not as a crash.
      if (!updater) throw new Error('Only an installed application can update itself');
      return updater;
    },
    fetchManifest,
    broadcast: (status) => broadcast('onUpdateStatus', status),
  });
}
