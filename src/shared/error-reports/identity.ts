import { BRAND_CONFIG } from '../brand/brand-config';
import type { FlavorId } from '../brand/brands';

declare global {
  /** Replaced by the bundler. `collector` is empty in a build that reports nowhere. */
  const __ERROR_REPORTS__: {
    readonly collector: string;
    readonly force: string;
    readonly version: string;
    readonly development: boolean;
  };
}

export const errorReportRelease = (flavor: FlavorId, version: string): string =>
  `${flavor}-desktop@${version}`;

export function errorReportEnvironment(flavor: FlavorId, development: boolean): string {
  if (development) return 'development';
  return flavor === 'quorvandel' ? 'production' : flavor;
}

export const errorReportingEnabled = (collector: string, packaged: boolean, force: string) =>
  collector !== '' && (packaged || force === '1');

/** The same in the main process and in every page. */
export function errorReportSettings(packaged: boolean) {
  const { collector, force, version, development } = __ERROR_REPORTS__;
  return {
    dsn: collector,
    enabled: errorReportingEnabled(collector, packaged, force),
    release: errorReportRelease(BRAND_CONFIG.flavorId, version),
    environment: errorReportEnvironment(BRAND_CONFIG.flavorId, development),
    debug: development,
    // Otherwise the collector derives the user's network address from the connection.
    dataCollection: { userInfo: false },
    sendClientReports: false,
    normalizeDepth: 6,
  };
}

export type ErrorReportSettings = ReturnType<typeof errorReportSettings>;
