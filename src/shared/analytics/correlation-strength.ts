export type CorrelationStrengthBand = 'strong' | 'moderate' | 'weak' | 'none';

const LADDER = [
  [0.7, 'strong'],
  [0.4, 'moderate'],
  [0.2, 'weak'],
] as const;

/** The server's ladder. The sign plays no part, and a threshold belongs to the band above it. */
export const correlationStrengthBand = (coefficient: number): CorrelationStrengthBand =>
  LADDER.find(([threshold]) => Math.abs(coefficient) >= threshold)?.[1] ?? 'none';
