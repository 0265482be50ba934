/**
 * A contract has at most two focus metrics. The server refuses a rank that is taken and moves
 * nothing by itself, so every move is planned here in steps, and undone when one of them fails.
 */

import { textOrNull } from '@shared/core/guards';
import type { IpcResponse } from '@shared/core/ipc-response';

export const FOCUS_RANKS = [1, 2] as const;
export const FOCUS_LIMIT_EXCEEDED = 'focus_limit_exceeded';

export type FocusRank = (typeof FOCUS_RANKS)[number];

/** By metric id. */
export type FocusMap = ReadonlyMap<string, FocusRank>;

export interface FocusStep {
  readonly metricId: string;
  readonly focusRank: FocusRank | null;
  /** What the metric held just before this step. */
  readonly previous: FocusRank | null;
}

export type FocusPlanResult =
  | { readonly ok: true; readonly applied: number }
  | {
      readonly ok: false;
      readonly applied: number;
      readonly failedStep: FocusStep;
      readonly error: unknown;
      readonly rollbackFailed: boolean;
    };

export interface FocusConflict {
  /** Null when the server didn't name the holder, as after two simultaneous writes. */
  readonly heldByMetricId: string | null;
  readonly rank: FocusRank | null;
}

interface RankedRow {
  readonly metric_id?: string | null;
  readonly focus_rank?: number | null;
}

const asRank = (value: unknown): FocusRank | null =>
  FOCUS_RANKS.find((rank) => rank === value) ?? null;

export const focusMapFromRows = (rows: readonly RankedRow[] | null | undefined): FocusMap =>
  new Map(
    rows?.flatMap(({ metric_id, focus_rank }) => {
      const rank = asRank(focus_rank);
      return metric_id && rank ? [[metric_id, rank] as const] : [];
    }),
  );

/** No step writes a rank that another metric still holds. */
export function planFocusChange(
  map: FocusMap,
  metricId: string,
  target: FocusRank | null,
): FocusStep[] {
  const own = map.get(metricId) ?? null;
  if (own === target) return [];
  const [holder] = [...map].find(([, rank]) => rank === target) ?? [];
  if (!holder) return [{ metricId, focusRank: target, previous: own }];
  return [
    ...(own ? [{ metricId, focusRank: null, previous: own }] : []),
    { metricId: holder, focusRank: own, previous: target },
    { metricId, focusRank: target, previous: null },
  ];
}

export async function runFocusPlan(
  steps: readonly FocusStep[],
  write: (metricId: string, rank: FocusRank | null) => Promise<unknown>,
): Promise<FocusPlanResult> {
  for (const [applied, step] of steps.entries()) {
    try {
      await write(step.metricId, step.focusRank);
    } catch (error) {
      let rollbackFailed = false;
      for (const { metricId, previous } of steps.slice(0, applied).reverse()) {
        await write(metricId, previous).catch(() => {
          rollbackFailed = true;
        });
      }
      return {
        ok: false,
        applied,
        failedStep: step,
        error,
        rollbackFailed,
      };
    }
  }
  return { ok: true, applied: steps.length };
}

export function focusConflictFrom(response: IpcResponse): FocusConflict | null {
  if (response.success || response.status !== 409 || response.code !== FOCUS_LIMIT_EXCEEDED)
    return null;
  return {
    heldByMetricId: textOrNull(response.details?.held_by_metric_id),
    rank: asRank(response.details?.focus_rank),
  };
}
