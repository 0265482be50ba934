/**
 * The roles of `theme.css` as values, for marks that are coloured by their place in a list.
 * `contrast.test.ts` fails when the two files disagree.
 */
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import type { FlavorId } from '@shared/brand/brands';

export type ChartTheme = 'dark' | 'light';

export type ChartRamp = readonly [string, ...string[]];

export interface ChartColorSet {
  /** Accent, info, success, warning, purple, danger and a neutral grey. */
  readonly series: ChartRamp;
  readonly ramps: {
    /** The highest band first. */
    readonly engagement: ChartRamp;
    /** Zones 1 to 5. */
    readonly heartRateZone: ChartRamp;
  };
}

const ACCENT_INKS: Readonly<Record<FlavorId, Record<ChartTheme, string>>> = {
  quorvandel: { dark: '#ff7379', light: '#b23c42' },
  tallowbrink: { dark: '#6ea8ff', light: '#1f5fbf' },
};

export function chartColorsOf(flavour: FlavorId): Readonly<Record<ChartTheme, ChartColorSet>> {
  const { dark, light } = ACCENT_INKS[flavour];
  return {
    dark: {
      series: [dark, '#7196be', '#50ab86', '#c38f49', '#9b87f5', '#cf7979', '#b1b1b1'],
      ramps: {
        engagement: ['#b1b1b1', '#8f8f8f', '#6e6e6e', '#535353', '#3c3c3c'],
        heartRateZone: ['#b1b1b1', '#7196be', '#50ab86', '#c38f49', '#cf7979'],
      },
    },
    light: {
      series: [light, '#466587', '#2c7155', '#865b1a', '#6c5eac', '#984343', '#545454'],
      ramps: {
        engagement: ['#545454', '#787878', '#9d9d9d', '#bababa', '#d3d3d3'],
        heartRateZone: ['#545454', '#466587', '#2c7155', '#865b1a', '#984343'],
      },
    },
  };
}

export const CHART_COLORS = chartColorsOf(BRAND_CONFIG.flavorId);
