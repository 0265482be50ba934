/** How a correlation reads on every screen. No word of the server is shown as it arrives. */
import { correlationStrengthBand } from '@shared/analytics/correlation-strength';
import { isFiniteNumber, isOneOf } from '@shared/core/guards';
import { formatExactly } from '@shared/text/format-number';
import type { BadgeVariant } from '@/components/ui/badge';
import type { IconName } from '@/components/ui/uicon';
import { i18n } from '@/i18n';
import { NO_VALUE } from '@/lib/format/numbers';

/**
 * Absent coefficients are accepted throughout, so callers need not check first.
 */
type Coefficient = number | null | undefined;

/**
 * One list serves as both the runtime check and the type. A strength added here makes the compiler
 * ask for its entry in `STRENGTH_VARIANT`.
 */
const STRENGTHS = ['strong', 'moderate', 'weak', 'negligible'] as const;
export type Strength = (typeof STRENGTHS)[number];

const CONFIDENCES = ['high', 'medium', 'low'] as const;
export type Confidence = (typeof CONFIDENCES)[number];

export const STRENGTH_VARIANT: Readonly<Record<Strength, BadgeVariant>> = {
  strong: 'success',
  moderate: 'info',
  weak: 'default',
  negligible: 'secondary',
};

export const CONFIDENCE_ICON: Readonly<Record<Confidence, IconName>> = {
  high: 'shield-tick',
  medium: 'shield',
  low: 'alert-circle',
};

/**
 * An unknown value falls to the lowest strength, so it cannot make a correlation look stronger
 * than it is.
 */
export const normalizeStrength = (raw: unknown): Strength =>
  isOneOf(STRENGTHS, raw) ? raw : 'negligible';

export const normalizeConfidence = (raw: unknown): Confidence | undefined =>
  isOneOf(CONFIDENCES, raw) ? raw : undefined;

/**
 * A missing coefficient is banded as 0, so it still gets a strength and an explanation, whereas
 * `formatCoefficient` shows the absent text for it.
 */
export const coefficientStrength = (coefficient: Coefficient): Strength =>
  normalizeStrength(correlationStrengthBand(coefficient ?? 0));

export const coefficientExplanation = (coefficient: Coefficient): string =>
  i18n.t(`analytics.explorer.coefficient.${coefficientStrength(coefficient)}`);

/** Always signed, because a bare number reads as a score; with a point, as statistics are. */
export const formatCoefficient = (coefficient: Coefficient, absentText = NO_VALUE): string =>
  isFiniteNumber(coefficient)
    ? `${coefficient < 0 ? '−' : '+'}${formatExactly(Math.abs(coefficient), 2, 'en')}`
    : absentText;
