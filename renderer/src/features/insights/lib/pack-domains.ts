/** The tabs that follow the selected period. */
export const PERIOD_DOMAINS = ['training', 'nutrition', 'adherence', 'cross'] as const;

/** The others are grouped at the end, so that the period doesn't seem to apply to them. */
export const PACK_DOMAINS = [
  ...PERIOD_DOMAINS,
  'belastung',
  'riverezu',
  'erholung',
  'behaviour',
  'digest',
] as const;

export type PackDomain = (typeof PACK_DOMAINS)[number];
