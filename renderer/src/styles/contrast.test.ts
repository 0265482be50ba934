/*
 * Reads `theme.css` as text and works out its colours for both flavours in both themes, without a
 * browser. `coloursOf` gathers the properties in cascade order and returns a lookup from role to
 * RGB. One test measures the contrast of each listed pair with it, the other compares the chart
 * palette with the same roles.
 */
import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { BRANDS, type FlavorId } from '@shared/brand/brands';
import { describe, expect, it } from 'vitest';
import { chartColorsOf } from './chart-colors.generated';

const sheet = readFileSync(resolve(import.meta.dirname, 'theme.css'), 'utf8');

/** The custom properties that the rule with this selector sets. */
function propertiesOf(selector: string): [string, string][] {
  // Relies on the sheet's layout: the selector starts a line, one space precedes the brace, and
  // the closing brace starts a line too. The leading line break keeps '.light' from matching
  // inside a longer selector that ends in it.
  const start = sheet.indexOf(`\n${selector} {`);
  const rule = sheet.slice(start, sheet.indexOf('\n}', start));
  return [...rule.matchAll(/(--[\w-]+):\s*([^;]+);/g)].map(([, name = '', value = '']) => [
    name,
    value,
  ]);
}

type Rgb = readonly number[];

/**
 * Expects six digits after the sign: '#ff7379' becomes [255, 115, 121].
 */
const rgb = (hex: string): Rgb => [1, 3, 5].map((at) => Number.parseInt(hex.slice(at, at + 2), 16));

/** The colours of one look, worked out like a browser does. */
function coloursOf(theme: 'dark' | 'light', flavour: FlavorId) {
  const { accentColor, onAccentColor } = BRANDS[flavour];
  // Later entries replace earlier ones of the same name, so the order is the cascade: base theme,
  // light theme, flavour, flavour in light, and last the brand's own two colours.
  const values = new Map([
    ...propertiesOf('@theme static'),
    ...(theme === 'light' ? propertiesOf('.light') : []),
    ...propertiesOf(`.${flavour}`),
    ...(theme === 'light' ? propertiesOf(`.${flavour}.light`) : []),
    ['--brand-accent', accentColor],
    ['--brand-on-accent', onAccentColor],
  ]);
  // Follows references until it reaches a plain colour. An unknown property is read as an empty
  // value and ends in the error below, so a misspelt role fails the test instead of passing as
  // black.
  const read = (value: string): Rgb => {
    if (value.startsWith('#')) return rgb(value);
    if (value === 'black') return [0, 0, 0];
    const property = /^var\((--[\w-]+)/.exec(value)?.[1];
    if (property) return read(values.get(property) ?? '');
    const mix = /^color-mix\(\s*in srgb,\s*(.+) (\d+)%,\s*(.+?)\s*\)$/.exec(value);
    if (!mix) throw new Error(`Not a colour: ${value}`);
    const [one, other] = [read(mix[1] ?? ''), read(mix[3] ?? '')];
    const share = Number(mix[2]) / 100;
    // The percentage belongs to the first colour and the second gets the rest: black 25% with
    // #ffffff gives 0 × 0.25 + 255 × 0.75 = 191.25 per channel. Nothing is rounded.
    return one.map((part, index) => part * share + (other[index] ?? 0) * (1 - share));
  };
  return (role: string) => read(`var(--color-${role})`);
}

/**
 * The relative luminance of WCAG: each sRGB channel is made linear, then weighted. Black gives 0
 * and white 1.
 */
function luminance(colour: Rgb): number {
  const [r = 0, g = 0, b = 0] = colour.map((part) => {
    const value = part / 255;
    return value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4;
  });
  return 0.2126 * r + 0.7152 * g + 0.0722 * b;
}

function contrast(one: Rgb, other: Rgb): number {
  // Sorted so that the lighter colour is on top whichever argument it came from. The ratio runs
  // from 1 for equal colours to 1.05 / 0.05 = 21 for black and white.
  const [light = 0, dark = 0] = [luminance(one), luminance(other)].sort((a, b) => b - a);
  return (light + 0.05) / (dark + 0.05);
}

const TONES = ['accent', 'success', 'warning', 'danger', 'info'];
const SURFACES = ['background', 'surface-1', 'surface-2', 'surface-3', 'floating', 'field'];
const INKS = [
  'foreground',
  'foreground-muted',
  'foreground-subtle',
  'purple-ink',
  'chart-past',
  ...TONES.map((tone) => `${tone}-ink`),
];

/** Which text may appear on which background. */
const TEXTS: readonly (readonly [grounds: readonly string[], inks: readonly string[]])[] = [
  [SURFACES, INKS],
  [
    ['highlight', 'segment'],
    ['foreground', 'foreground-muted'],
  ],
  [['pressed', 'accent-surface-strong'], ['foreground']],
  ...TONES.map((tone) => [[`${tone}-surface`], ['foreground', `${tone}-ink`]] as const),
  [['accent'], ['on-accent']],
  [['danger', 'danger-hover', 'danger-pressed'], ['on-danger']],
  [['chart-heat-1', 'chart-heat-2', 'chart-heat-3'], ['foreground']],
  ...['chart-heat-4', 'chart-heat-5'].map((step) => [[step], [`on-${step}`]] as const),
];

/** An input's border must stand out against the page, or at least against the field itself. */
const BORDERED = ['background', 'surface-1', 'field'];

describe.each(['quorvandel', 'tallowbrink'] as const)('%s', (flavour) => {
  it.each(['dark', 'light'] as const)('can be read in its %s theme', (theme) => {
    const colour = coloursOf(theme, flavour);
    // Each ground is paired with each ink of its row, so the first row alone makes 6 × 10 = 60
    // pairs. The limits are the WCAG AA minimums, 4.5 for text and 3 for the edges of controls.
    const pairs = [
      ...TEXTS.flatMap(([grounds, inks]) =>
        grounds.flatMap((ground) => inks.map((ink) => ({ ink, ground, least: 4.5 }))),
      ),
      ...BORDERED.map((ground) => ({ ink: 'edge', ground, least: 3 })),
    ];
    const faint = pairs
      .map((pair) => ({ ...pair, contrast: contrast(colour(pair.ink), colour(pair.ground)) }))
      .filter((pair) => pair.contrast < pair.least)
      .map((pair) => `${pair.ink} on ${pair.ground}: ${pair.contrast.toFixed(2)}`);
    // Comparing messages with an empty list reports all the faint pairs of a theme in one failure.
    expect(faint).toEqual([]);
  });

  it.each(['dark', 'light'] as const)('has the same colours in its %s chart palette', (theme) => {
    const colour = coloursOf(theme, flavour);
    const { series, ramps } = chartColorsOf(flavour)[theme];
    const inks = (...tones: string[]) => tones.map((tone) => colour(`${tone}-ink`));
    const grey = colour('chart-past');

    // The order matters, as marks take their colour by position.
    expect(series.map(rgb)).toEqual([
      ...inks('accent', 'info', 'success', 'warning', 'purple', 'danger'),
      grey,
    ]);
    expect(ramps.heartRateZone.map(rgb)).toEqual([
      grey,
      ...inks('info', 'success', 'warning', 'danger'),
    ]);
    // No two of the seven may be equal, or two marks in a list would look the same.
    expect(new Set(series).size).toBe(7);
    const strengths = ramps.engagement.map((step) => contrast(rgb(step), colour('surface-1')));
    // The contrast must fall at every step. The set removes ties, so [8, 5, 5, 2] would be
    // compared with [8, 5, 2] and fail.
    expect(strengths).toEqual([...new Set(strengths)].sort((a, b) => b - a));
  });
});
