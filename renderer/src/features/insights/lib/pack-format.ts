/** How the pack writes figures. A missing one is a dash, never a zero. */
import { isFiniteNumber } from '@shared/core/guards';
import { formatWithUnits } from '@shared/text/clock-text';
import { formatFixed, NO_VALUE } from '@/lib/format/numbers';

type Figure = number | null | undefined;

export const n0 = (value: Figure): string => formatFixed(value, 0);
export const n1 = (value: Figure): string => formatFixed(value, 1);
export const n2 = (value: Figure): string => formatFixed(value, 2);

/** What rounds to zero has no sign. */
export function signed(value: Figure, decimals = 1): string {
  const text = formatFixed(value, decimals);
  return isFiniteNumber(value) && value > 0 && /[1-9]/.test(text) ? `+${text}` : text;
}

/** A missing figure takes no unit. */
export const orDash = (value: Figure, write: (value: number) => string): string =>
  isFiniteNumber(value) ? write(value) : NO_VALUE;

export const percent = (value: Figure): string => orDash(value, (pct) => `${n0(pct)} %`);

/** 1 min 30 s */
export const secs = (value: Figure): string =>
  orDash(value, (seconds) => formatWithUnits(seconds, 's', 'min'));
/** 7 h 20 min */
export const mins = (value: Figure): string => orDash(value, (minutes) => formatWithUnits(minutes));

/** The tones of the session review: they show a direction and judge nothing. */
export function driftClass(value: Figure): string {
  if (!value) return 'text-foreground-muted';
  return value > 0 ? 'text-info-ink' : 'text-purple-ink';
}
