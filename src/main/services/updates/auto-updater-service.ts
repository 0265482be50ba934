/*
 * Combines two sources into one broadcast status: a policy that recommends a version and a feed
 * that says which version is newest. A check asks the policy first and then the feed, either
 * through the platform's updater, which can install in place, or by reading a manifest that leads
 * to a download by hand. Updater events arrive outside that sequence and change the same feed
 * status, so every change goes through one setter that protects a finished download. Failures of
 * either source end up in the log and leave what was known before in place.
 */
import type { UpdateCheckStatus } from '@shared/bridge/members/updates';
import { failureText } from '@shared/core/failure-text';
import { DAY_MS } from '@shared/days/civil-day';
import { compareVersions, versionIsOlder } from '@shared/updates/version';
import { logger } from '../../logger';
import type { Updater } from '../../platform/desktop';
import { addBreadcrumb } from '../performance/telemetry';
import { findLatestRelease } from './latest-release';
import type { RecommendationFetcher } from './recommendation-fetcher';
import type { Recommendation } from './update-policy';

export const FIRST_CHECK_DELAY_MS = 30_000;
export const CHECK_INTERVAL_MS = DAY_MS;

export interface AutoUpdaterDeps {
  readonly fetchRecommendation?: RecommendationFetcher;
  readonly platform: NodeJS.Platform;
  readonly feedUrl?: string;
  readonly currentVersion: string;
  readonly folder?: string;
  readonly isSignedBuild: () => Promise<boolean>;
  readonly loadUpdater: () => Updater;
  readonly fetchManifest: (url: string) => Promise<string>;
  readonly broadcast: (status: UpdateCheckStatus) => void;
}

/** The part of the status that comes from the feed rather than from the policy. */
type FeedStatus = Pick<
  UpdateCheckStatus,
  'status' | 'latestVersion' | 'canInstall' | 'percent' | 'downloadUrl' | 'folder' | 'error'
>;

/** Tracks the newest and the recommended version, and installs in place where that is allowed. */
export class AutoUpdaterService {
  /**
   * Replaced as a whole on each change. Once it says `update-downloaded` it stays so for the life
   * of the service.
   */
  #status: FeedStatus;
  /**
   * The last answer of the policy; a failed request leaves it as it was.
   */
  #requirement: Recommendation | undefined;
  /**
   * True after the first attempt, even a failed one.
   */
  #policyChecked = false;
  #inFlight: Promise<UpdateCheckStatus> | undefined;
  #firstCheckTimer: NodeJS.Timeout | undefined;
  #intervalTimer: NodeJS.Timeout | undefined;
  #updater: Updater | undefined;
  /**
   * Undefined until first needed, then remembered. An updater error on darwin turns it to false
   * for good.
   */
  #installCapable: boolean | undefined;

  constructor(private readonly deps: AutoUpdaterDeps) {
    this.#status = { status: deps.feedUrl ? 'up-to-date' : 'unconfigured' };
  }

  start(): void {
    if (!this.deps.feedUrl) {
      this.#setStatus({ status: 'unconfigured' });
      return;
    }
    // The interval timer marks a started service, so a second call adds no timers. `stop` resets
    // it, which allows a new start.
    if (this.#intervalTimer) return;
    const check = () => void this.checkNow();
    // The policy is asked for at once; without one, the first check waits 30 seconds.
    const delay = this.deps.fetchRecommendation ? 0 : FIRST_CHECK_DELAY_MS;
    this.#firstCheckTimer = setTimeout(check, delay).unref();
    this.#intervalTimer = setInterval(check, CHECK_INTERVAL_MS).unref();
  }

  stop(): void {
    clearTimeout(this.#firstCheckTimer);
    clearInterval(this.#intervalTimer);
    this.#intervalTimer = undefined;
  }

  /**
   * Merges both halves on each call. Without a fetcher the policy fields are left out altogether,
   * so a reader can tell "no policy" from "not outdated".
   */
  getStatus(): UpdateCheckStatus {
    const { currentVersion, fetchRecommendation } = this.deps;
    if (!fetchRecommendation) return { ...this.#status, currentVersion };
    const { recommendedVersion, downloadUrl } = this.#requirement ?? {};
    return {
      ...this.#status,
      currentVersion,
      policyChecked: this.#policyChecked,
      outdated: versionIsOlder(currentVersion, recommendedVersion ?? ''),
      ...(recommendedVersion && { recommendedVersion }),
      ...(downloadUrl && { recommendedDownloadUrl: downloadUrl }),
    };
  }

  /** Never rejects: a failure becomes the status. */
  checkNow(): Promise<UpdateCheckStatus> {
    // Callers during a check get the same promise. Both steps catch their own failures, so the
    // last step is reached and clears the field; were one to reject, later calls would keep
    // getting that old rejection.
    this.#inFlight ??= this.#checkPolicy()
      .then(() => this.#checkFeed())
      .then(() => {
        this.#inFlight = undefined;
        return this.getStatus();
      });
    return this.#inFlight;
  }

  quitAndInstall(): boolean {
    if (!this.#updater || !this.#isDownloaded) return false;
    void this.#updater.quitAndInstall();
    return true;
  }

  get #isDownloaded(): boolean {
    return this.#status.status === 'update-downloaded';
  }

  async #checkPolicy(): Promise<void> {
    if (!this.deps.fetchRecommendation) return;
    try {
      this.#requirement = await this.deps.fetchRecommendation();
    } catch (error) {
      noteFailure('policy check failed', error);
    }
    this.#policyChecked = true;
    // The feed status is unchanged; setting it again broadcasts the new policy fields before the
    // feed answers.
    this.#setStatus(this.#status);
  }

  async #checkFeed(): Promise<void> {
    const { feedUrl } = this.deps;
    if (!feedUrl) return this.#setStatus({ status: 'unconfigured' });
    // Asking the updater again could start another download, so from here on a check refreshes
    // just the policy.
    if (this.#isDownloaded) return;
    // What is known of a newer version holds until the feed has answered.
    this.#setStatus({ ...this.#status, status: 'checking' });
    try {
      if (await this.#resolveCanInstall()) await this.#checkThroughUpdater(feedUrl);
      else await this.#checkThroughManifest(feedUrl);
    } catch (error) {
      noteFailure('check failed', error);
      this.#setStatus({ ...this.#status, status: 'error', error: failureText(error) });
    }
  }

  async #resolveCanInstall(): Promise<boolean> {
    const { platform, isSignedBuild } = this.deps;
    try {
      // Windows needs no signature check, and other platforms than darwin get false without one.
      // `??=` keeps a false answer too, so the signature is examined once.
      this.#installCapable ??=
        platform === 'win32' || (platform === 'darwin' && (await isSignedBuild()));
    } catch (error) {
      noteFailure('signature check failed', error);
      this.#installCapable = false;
    }
    return this.#installCapable;
  }

  async #checkThroughUpdater(feedUrl: string): Promise<void> {
    // Listeners are attached once, when the updater is first loaded. If loading throws, the field
    // stays empty and the next check tries again.
    this.#updater ??= this.#listenTo(this.deps.loadUpdater());
    const { version, isUpdateAvailable } = await this.#updater.checkForUpdates(feedUrl);
    // The download may have failed already.
    if (this.#status.status === 'error') return;
    const latest = version === undefined ? {} : { latestVersion: version };
    this.#setStatus(
      (isUpdateAvailable ?? this.#isNewer(version))
        ? { status: 'update-available', ...latest, canInstall: true }
        : { status: 'up-to-date', ...latest },
    );
  }

  async #checkThroughManifest(feedUrl: string): Promise<void> {
    const { platform, fetchManifest, folder } = this.deps;
    // `link` holds `downloadUrl` when the manifest gave a path, and is empty otherwise.
    const { version, ...link } = await findLatestRelease(feedUrl, platform, fetchManifest);
    this.#setStatus(
      this.#isNewer(version)
        ? { status: 'update-available', latestVersion: version, ...link, folder, canInstall: false }
        : { status: 'up-to-date', latestVersion: version },
    );
  }

  #isNewer(version: string | undefined): boolean {
    // An equal version is not newer: 1.0.0 against 1.0.0 compares as 0 and means up to date.
    return version !== undefined && compareVersions(version, this.deps.currentVersion) > 0;
  }

  #listenTo(updater: Updater): Updater {
    // Builds the status afresh, so an earlier error does not linger beside the progress. The
    // version is carried over, and 41.6 is shown as 42.
    updater.on('progress', ({ percent = 0 }) =>
      this.#setStatus({
        status: 'downloading',
        latestVersion: this.#status.latestVersion,
        canInstall: true,
        percent: Math.round(percent),
      }),
    );
    updater.on('downloaded', ({ version = this.#status.latestVersion }) =>
      this.#setStatus({ status: 'update-downloaded', latestVersion: version, canInstall: true }),
    );
    updater.on('error', (error) => this.#updaterFailed(error));
    return updater;
  }

  /**
   * An error is shown when a check is under way or an install in place was on offer; otherwise it
   * is just logged. On darwin the service then gives up on the updater, so later feed checks read
   * the manifest. Clearing the flag first also keeps a further error from asking for another
   * check.
   */
  #updaterFailed(error: unknown): void {
    noteFailure('updater error', error);
    // `canInstall` also covers a download that fails before its first byte.
    if (this.#status.status === 'checking' || this.#status.canInstall) {
      this.#setStatus({ ...this.#status, status: 'error', error: failureText(error) });
    }
    if (this.deps.platform !== 'darwin' || !this.#installCapable) return;
    this.#installCapable = false;
    void this.checkNow();
  }

  /**
   * Broadcasts even when the new status is refused, since the policy fields may have changed. A
   * throwing broadcast is swallowed, because checks and event handlers rely on this method not to
   * throw.
   */
  #setStatus(status: FeedStatus): void {
    // A download can finish in the middle of a check, and nothing may undo that.
    if (!this.#isDownloaded) this.#status = status;
    try {
      this.deps.broadcast(this.getStatus());
    } catch {
      // A window that missed it reads the status when it mounts.
    }
  }
}

/** A feed that can't be reached is not our bug, so this raises no error report. */
function noteFailure(context: string, error: unknown): void {
  const message = `${context}: ${failureText(error)}`;
  logger.warn(`[AutoUpdater] ${message}`);
  addBreadcrumb({ category: 'auto-update', level: 'warning', message });
}
