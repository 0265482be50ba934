/** Sensor metrics that the server provides as one finished value per day and source. */
export const DAILY_MIRROR_KEYS = [
  'steps',
  'active_energy_kcal',
  'basal_energy_kcal',
  'distance_meters',
  'distance_walking_running',
  'distance_cycling',
  'distance_swimming',
] as const;

export const DAILY_MIRROR_V2_KEYS = [
  ...DAILY_MIRROR_KEYS,
  'total_calories_burned',
  'hrv_rmssd_ms',
  'hrv_sdnn_ms',
] as const;

export type DailyMirrorKey = (typeof DAILY_MIRROR_V2_KEYS)[number];

/** Source types whose raw readings the daily values summarise. */
export const DAILY_MIRROR_SOURCES = ['apple_health', 'health_connect', 'device'] as const;

export type DailyMirrorSource = (typeof DAILY_MIRROR_SOURCES)[number];

/** Ids of projected daily rows begin with this. */
export const DAILY_MIRROR_ROW_PREFIX = 'daily-mirror:';

/** The viewer for whom daily values were fetched; what the server shows depends on both. */
export interface DailyMirrorScope {
  readonly actorId: string;
  readonly companyId: string;
}

const dailyKeys: ReadonlySet<unknown> = new Set(DAILY_MIRROR_V2_KEYS);
const dailySources: ReadonlySet<unknown> = new Set(DAILY_MIRROR_SOURCES);

export const isDailyMirrorKey = (key: unknown): boolean => dailyKeys.has(key);
export const isDailyMirrorSource = (source: unknown): boolean => dailySources.has(source);
