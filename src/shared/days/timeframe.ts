/** The timeframe that a trainer picks for a client, and the period that it represents. */
import { asRecord, textOrNull } from '../core/guards';
import { dayCount, isDayKey } from './civil-day';

export const TIMEFRAME_PRESETS = ['7d', '4w', '3m', 'phase', 'custom'] as const;
export type TimeframePreset = (typeof TIMEFRAME_PRESETS)[number];

export const TIMEFRAME_ROLLING_DAYS = { '7d': 7, '4w': 28, '3m': 90 } as const;

export interface TimeframeSelection {
  readonly preset: TimeframePreset;
  readonly phaseId?: string;
  readonly from?: string;
  readonly to?: string;
}

export const DEFAULT_TIMEFRAME: TimeframeSelection = { preset: '7d' };

export type ComparisonPeriod =
  | { readonly type: 'rolling'; readonly days: number }
  /** `offset` counts weeks back from the current one. */
  | { readonly type: 'iso_week'; readonly offset?: number }
  | { readonly type: 'phase'; readonly phaseId: string }
  | { readonly type: 'custom'; readonly from: string; readonly to: string };

export const DEFAULT_PERIOD: ComparisonPeriod = {
  type: 'rolling',
  days: TIMEFRAME_ROLLING_DAYS['7d'],
};

/** The server summarises at most a year. */
const MAX_SUMMARY_DAYS = 365;

export function periodForSelection(selection: TimeframeSelection, today: string): ComparisonPeriod {
  const { preset, phaseId, from, to } = selection;
  switch (preset) {
    case 'phase':
      return phaseId ? { type: 'phase', phaseId } : DEFAULT_PERIOD;
    case 'custom':
      return from ? { type: 'custom', from, to: to || today } : DEFAULT_PERIOD;
    default:
      return { type: 'rolling', days: TIMEFRAME_ROLLING_DAYS[preset] };
  }
}

/** The length of a selection in days; null for a phase and for a range that can't be summarised. */
export function summaryWindowDays(selection: TimeframeSelection, today: string): number | null {
  const period = periodForSelection(selection, today);
  switch (period.type) {
    case 'rolling':
      return period.days;
    case 'iso_week':
      return 7;
    case 'phase':
      return null;
    case 'custom': {
      const days = dayCount(period.from, period.to);
      return days >= 1 && days <= MAX_SUMMARY_DAYS ? days : null;
    }
  }
}

/**
 * A valid selection from whatever was stored. Pass null for `phases` while they are still loading:
 * a stored phase is dropped only when a loaded list lacks it.
 */
export function normalizeTimeframeSelection(
  value: unknown,
  phases: readonly { readonly id: string }[] | null,
): TimeframeSelection {
  const stored = asRecord(value);
  const preset = TIMEFRAME_PRESETS.find((known) => known === stored.preset);
  if (preset === 'phase') {
    const phaseId = textOrNull(stored.phaseId);
    const exists = phases?.some((phase) => phase.id === phaseId) ?? true;
    return phaseId && exists ? { preset, phaseId } : DEFAULT_TIMEFRAME;
  }
  if (preset === 'custom') {
    const { from, to } = stored;
    if (!isDayKey(from)) return DEFAULT_TIMEFRAME;
    return isDayKey(to) && to >= from ? { preset, from, to } : { preset, from };
  }
  return preset ? { preset } : DEFAULT_TIMEFRAME;
}

/** For query keys: selections with different periods never share a key. */
export function timeframeKey({ preset, phaseId = '', from = '', to = '' }: TimeframeSelection) {
  if (preset === 'phase') return `phase:${phaseId}`;
  return preset === 'custom' ? `custom:${from}:${to}` : preset;
}
