import type {
  PILLAR_BELASTUNG,
  PILLAR_ERHOLUNG,
  PILLAR_RIVEREZU,
} from '@shared/analytics/kennzahlen';

export type PillarId = typeof PILLAR_ERHOLUNG | typeof PILLAR_BELASTUNG | typeof PILLAR_RIVEREZU;

/** Where a value is in the client's own band; null while there is no band. */
export type PillarPlacement = 'above' | 'inside' | 'below' | null;

/** What a pillar's tile shows. All texts are translated already. */
export type PillarTileState =
  | {
      readonly kind: 'value';
      /** From 0 to 100; null when the day produced none. */
      readonly score: number | null;
      /** Printed instead of the score, for a figure on another scale. */
      readonly display?: string;
      readonly bandChip: string;
      readonly bandLower?: number | null;
      readonly bandUpper?: number | null;
    }
  /** There are too few data yet, or no device that would deliver any. */
  | { readonly kind: 'counter' | 'needsWearable'; readonly text: string }
  | { readonly kind: 'withheld'; readonly title: string; readonly description: string };
