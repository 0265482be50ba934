/** What the sync diagnosis may tell support: listed words, numbers and times, never free text. */

/** The only tables whose row ids may be named. */
export const TRACED_TABLES = ['workout_plans', 'workouts', 'workout_exercises'] as const;

export const DIAGNOSTIC_RESOURCES = [...TRACED_TABLES, 'all', 'chat', 'media', 'other'] as const;

/** The stages that only a window can report. */
export const WINDOW_STAGES = ['displayed', 'notice', 'dismissed'] as const;

export const DIAGNOSTIC_STAGES = [
  'local_saved',
  'superseded',
  'queued',
  'blocked',
  'rejected',
  ...WINDOW_STAGES,
] as const;

export const DIAGNOSTIC_REASONS = [
  'none',
  'cancelled',
  'conflict',
  'parked',
  'authentication_required',
  'rejected',
  'route_missing',
  'backoff',
  'server',
  'dependency',
  'validation',
  'network',
  'unknown',
] as const;

export const DIAGNOSTIC_NOTICES = ['sync_rejected'] as const;

export type DiagnosticResource = (typeof DIAGNOSTIC_RESOURCES)[number];
export type DiagnosticStage = (typeof DIAGNOSTIC_STAGES)[number];
export type DiagnosticReason = (typeof DIAGNOSTIC_REASONS)[number];

export interface DiagnosticEvent {
  readonly event_id: string;
  readonly recorded_at: string;
  readonly resource: DiagnosticResource;
  readonly stage: DiagnosticStage;
  readonly reason: DiagnosticReason;
  readonly attempts: number;
  readonly repeat_count: number;
  readonly object_id?: string;
  readonly revision?: string;
  readonly mutation_id?: string;
  readonly http_status?: number;
  readonly duration_ms?: number;
  readonly notice_key?: (typeof DIAGNOSTIC_NOTICES)[number];
  readonly dismissed_at?: string;
}

export interface QueueSnapshot {
  readonly queue: 'mutations' | 'unsent' | 'programs' | 'day_overrides' | 'chat' | 'media';
  readonly resource: DiagnosticResource;
  /** False when the queue can't be counted; its zeros then mean nothing. */
  readonly supported: boolean;
  readonly pending: number;
  readonly blocked: number;
  readonly conflicts: number;
  readonly oldest_at?: string;
}

export interface DiagnosticPerformance {
  readonly captured_at: string;
  readonly process_rss_bytes: number;
  readonly process_cpu_percent: number;
  readonly system_available_bytes?: number;
  readonly system_free_bytes?: number;
  readonly event_loop_delay_ms: number;
}

export interface DiagnosticSnapshot {
  readonly schema_version: 1;
  readonly installation_id: string;
  readonly captured_at: string;
  readonly app: 'desktop';
  readonly flavor: string;
  readonly version: string;
  readonly build: string;
  readonly platform: 'windows' | 'macos' | 'linux';
  readonly os_version: string;
  readonly connection: 'reachable' | 'unknown';
  readonly last_api_at?: string;
  readonly last_upload_at?: string;
  readonly last_download_at?: string;
  readonly queues: readonly QueueSnapshot[];
  readonly omitted_events: number;
  readonly performance?: DiagnosticPerformance;
  /** Set when the server asked for this snapshot. */
  readonly request_id?: string;
}

export interface SupportCase {
  readonly case_id: string;
  /** What the user quotes to support. */
  readonly support_code: string;
}

export interface SyncDiagnosis {
  readonly state: 'ready' | 'disabled' | 'unavailable' | 'signed_out';
  readonly snapshot: DiagnosticSnapshot | null;
  readonly events: readonly DiagnosticEvent[];
  readonly reportState: 'none' | 'prepared' | 'sent' | 'failed' | 'unsupported';
  /** The last confirmed case. It stays while a later attempt is under way or has failed. */
  readonly report?: SupportCase;
}

/** The fallback while the diagnosis can't be read. */
export const NO_SYNC_DIAGNOSIS: SyncDiagnosis = {
  state: 'unavailable',
  snapshot: null,
  events: [],
  reportState: 'none',
};
