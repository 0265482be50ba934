/** The health apps that we know, and the values that they are documented not to deliver. */

export type WearablePlatform = 'apple_health' | 'health_connect';

export interface WearableGap {
  readonly metric_keys: readonly string[];
  readonly platforms: readonly WearablePlatform[];
  /** The sentence that the client's app shows; it addresses the client. */
  readonly hint: string;
}

export interface WearableSource {
  readonly name: string;
  /** Identifiers are in lower case. */
  readonly match: readonly {
    readonly platform: WearablePlatform;
    readonly mode: 'exact' | 'prefix';
    readonly id: string;
  }[];
  readonly gaps: readonly WearableGap[];
  /** For the device table, by bare key. A key that isn't listed has not been assessed. */
  readonly values: Readonly<Record<string, 'dependable' | 'caution' | 'never'>>;
}

export interface WearableCatalogue {
  readonly sources: readonly WearableSource[];
}

export const WEARABLE_SOURCE_CATALOG: WearableCatalogue = {
  sources: [
    {
      name: 'Garmin Connect',
      match: [
        { platform: 'health_connect', mode: 'exact', id: 'com.garmin.android.apps.connectmobile' },
        { platform: 'apple_health', mode: 'prefix', id: 'com.garmin.' },
      ],
      gaps: [
        {
          metric_keys: ['hrv_rmssd_ms'],
          platforms: ['health_connect'],
          hint: 'Garmin überträgt keine HRV an Health Connect. Deine Erholung wird ohne HRV berechnet.',
        },
      ],
      values: { steps: 'dependable', heart_rate: 'dependable', hrv_rmssd_ms: 'never' },
    },
    {
      name: 'Apple Health',
      match: [{ platform: 'apple_health', mode: 'prefix', id: 'com.apple.health' }],
      gaps: [],
      values: { steps: 'dependable', heart_rate: 'dependable' },
    },
  ],
};

const PLATFORMS: readonly WearablePlatform[] = ['apple_health', 'health_connect'];

export const platformForSourceType = (sourceType: unknown): WearablePlatform | null =>
  PLATFORMS.find((platform) => platform === sourceType) ?? null;

export const normaliseSourceId = (sourceId: string | null | undefined): string =>
  sourceId?.trim().toLowerCase() ?? '';

/** An exact rule wins over any prefix, and a longer prefix over a shorter one. */
export function detectWearableSource(
  sourceType: string | null | undefined,
  sourceId: string | null | undefined,
  catalogue = WEARABLE_SOURCE_CATALOG,
): WearableSource | null {
  const id = normaliseSourceId(sourceId);
  const rules = catalogue.sources.flatMap((source) =>
    source.match
      .filter((rule) => rule.platform === sourceType)
      .map((rule) => ({ ...rule, source })),
  );
  const [longest] = rules
    .filter((rule) => rule.mode === 'prefix' && id.startsWith(rule.id))
    .sort((a, b) => b.id.length - a.id.length);
  return (rules.find((rule) => rule.mode === 'exact' && rule.id === id) ?? longest)?.source ?? null;
}
