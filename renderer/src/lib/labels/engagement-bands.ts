/** A score is a share of what was planned, not a grade: one hue in five strengths, no verdict. */
import { clamp } from '@shared/core/numbers';
import type { ChartRamp } from '@/styles/chart-colors.generated';
import { rampStep } from '../chart-colors';

/** The highest band first. */
const BAND_BG = [
  'bg-foreground/70',
  'bg-foreground/55',
  'bg-foreground/40',
  'bg-foreground/28',
  'bg-foreground/18',
] as const;

export const bandLabel = ({ from, to }: { readonly from: number; readonly to: number }): string =>
  `${from}–${to}`;

export const bandShade = (ramp: ChartRamp, index: number): string => rampStep(ramp, index);

export const bandBgClass = (index: number): string =>
  BAND_BG[clamp(index, 0, BAND_BG.length - 1)] ?? BAND_BG[0];
