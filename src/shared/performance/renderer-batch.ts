import { asRecord, isRecord } from '../core/guards';
import { type PerformanceOperation, performanceNames } from './catalogue';

const MAX_SAMPLES = 32;
const MAX_DURATION_MS = 600_000;
const MAX_COUNT = 10 ** 12;
const MAX_HEAP_BYTES = 2 ** 50;

/** Timings that a page takes itself; all others are the main process's own. */
const pageOperations = [
  'ui.navigation',
  'ui.longtask',
  'ui.action',
] as const satisfies readonly PerformanceOperation[];

type PageOperation = (typeof pageOperations)[number];

export type PerformanceMetadata = Readonly<
  Partial<Record<keyof ReturnType<typeof performanceNames>, string>> & {
    count?: number;
    bytes?: number;
    cacheHit?: boolean;
  }
>;

export interface PerformanceSample {
  readonly operation: PageOperation;
  readonly durationMs: number;
  readonly metadata: PerformanceMetadata;
}

export interface HeapReading {
  readonly usedBytes: number;
  readonly totalBytes: number;
}

/** What a page measured of itself since its last report. */
export interface DesktopRendererPerformanceBatch {
  readonly version: 1;
  readonly heartbeat: boolean;
  readonly visible: boolean;
  readonly samples: readonly PerformanceSample[];
  /** Read by the bridge script; a page's own figure is never passed on. */
  readonly heap?: HeapReading;
}

const within = (value: unknown, max: number): value is number =>
  typeof value === 'number' && value >= 0 && value <= max;

const isPageOperation = (value: unknown): value is PageOperation =>
  pageOperations.some((operation) => operation === value);

type NameSet = readonly [key: string, names: ReadonlySet<unknown>];
let nameSets: readonly NameSet[] | undefined;

/** Made on first use, for every window waits for the script that holds them. */
function knownNames(): readonly NameSet[] {
  nameSets ??= Object.entries(performanceNames()).map(([key, names]) => [key, new Set(names)]);
  return nameSets;
}

/** Keeps the values of the catalogues and bounded figures, and nothing else. */
function sanitizeDesktopPerformanceMetadata(value: unknown): PerformanceMetadata {
  const raw = asRecord(value);
  const names = knownNames()
    .filter(([key, known]) => known.has(raw[key]))
    .map(([key]) => key);
  const figures = ['count', 'bytes'].filter((key) => within(raw[key], MAX_COUNT));
  return {
    ...Object.fromEntries(names.map((key) => [key, raw[key]])),
    ...Object.fromEntries(figures.map((key) => [key, Math.floor(Number(raw[key]))])),
    ...(typeof raw.cacheHit === 'boolean' && { cacheHit: raw.cacheHit }),
  };
}

function sampleOf(raw: unknown): PerformanceSample | null {
  if (!isRecord(raw)) return null;
  const { operation, durationMs, metadata } = raw;
  if (!isPageOperation(operation) || !within(durationMs, MAX_DURATION_MS)) return null;
  return {
    operation,
    durationMs: Math.round(durationMs * 100) / 100,
    metadata: sanitizeDesktopPerformanceMetadata(metadata),
  };
}

function heapOf(raw: unknown): HeapReading | null {
  if (!isRecord(raw)) return null;
  const { usedBytes, totalBytes } = raw;
  if (!within(usedBytes, MAX_HEAP_BYTES) || !within(totalBytes, MAX_HEAP_BYTES)) return null;
  return { usedBytes, totalBytes };
}

/** All or nothing: one bad sample refuses the whole batch. */
export function validateRendererPerformanceBatch(
  raw: unknown,
): DesktopRendererPerformanceBatch | null {
  if (!isRecord(raw) || raw.version !== 1) return null;
  const { heartbeat, visible, samples } = raw;
  if (typeof heartbeat !== 'boolean' || typeof visible !== 'boolean') return null;
  if (!Array.isArray(samples) || samples.length > MAX_SAMPLES) return null;
  const checked = samples.map(sampleOf).filter((sample) => sample !== null);
  if (checked.length < samples.length) return null;
  const heap = heapOf(raw.heap);
  return { version: 1, heartbeat, visible, samples: checked, ...(heap && { heap }) };
}
