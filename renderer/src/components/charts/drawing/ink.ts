/**
 * Names the theme's colours once as references to CSS variables and builds the shared line styles
 * from them. `role('accent')` gives `var(--color-accent)`, which the browser resolves, so no
 * colour value is fixed here. The styles are spread into SVG elements as attributes; `series` has
 * no stroke colour and leaves that to whoever spreads it.
 */
const role = (name: string): string => `var(--color-${name})`;

/** The theme's colours as references: a switch of theme repaints without a render. */
export const INK = {
  accent: role('accent'),
  accentText: role('accent-ink'),
  foreground: role('foreground'),
  muted: role('foreground-muted'),
  subtle: role('foreground-subtle'),
  ground: role('surface-1'),
  hairline: role('hairline'),
  band: role('chart-band'),
  today: role('chart-today'),
  track: role('chart-track'),
  past: role('chart-past'),
  hatch: role('chart-hatch'),
  success: role('success'),
  warning: role('warning'),
} as const;

/** Lines that mean the same in every chart. */
export const STROKE = {
  grid: { stroke: INK.hairline, strokeWidth: 1, shapeRendering: 'crispEdges' },
  goal: { fill: 'none', stroke: INK.accent, strokeWidth: 1, strokeDasharray: '6,4' },
  mean: { fill: 'none', stroke: INK.muted, strokeWidth: 1, strokeDasharray: '4,3' },
  previous: { fill: 'none', stroke: INK.muted, strokeWidth: 1, strokeDasharray: '2,4' },
  thin: { fill: 'none', stroke: INK.muted, strokeWidth: 1 },
  series: { fill: 'none', strokeWidth: 1.5, strokeLinecap: 'round', strokeLinejoin: 'round' },
} as const;
