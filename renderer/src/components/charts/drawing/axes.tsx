import { clamp } from '@shared/core/numbers';
import { STROKE } from './ink';
import { Label, TEXT_MIDDLE } from './label';
import { fitText, textWidth, widestText } from './text-width';
import type { AxisTick } from './value-axis';

const LABEL_GAP = 6;
const MIN_X_LABEL_GAP = 8;

/** The height that `XLabels` needs below the plot. */
export const X_LABELS_HEIGHT = 20;

/** The room that these labels need left of the plot. */
export const gutterFor = (labels: readonly (string | null)[]): number =>
  widestText(labels.map((label) => label ?? '')) + LABEL_GAP;

/** A label in the left gutter; cut short, it keeps its whole text as a hover title. */
export function GutterLabel({ left, y, text }: { left: number; y: number; text: string }) {
  const shown = fitText(text, left - LABEL_GAP);
  return (
    <Label data-mark="y-label" x={left - LABEL_GAP} y={y + TEXT_MIDDLE} textAnchor="end">
      {shown !== text && <title>{text}</title>}
      {shown}
    </Label>
  );
}

interface YGridProps {
  ticks: readonly AxisTick[];
  left: number;
  right: number;
  y: (value: number) => number;
}

export function YGrid({ ticks, left, right, y }: YGridProps) {
  return ticks.map(({ value, label }) => (
    <g key={value}>
      <line data-mark="grid" x1={left} x2={right} y1={y(value)} y2={y(value)} {...STROKE.grid} />
      {label !== null && <GutterLabel left={left} y={y(value)} text={label} />}
    </g>
  ));
}

export interface XLabel {
  readonly x: number;
  readonly text: string;
}

/** Keeps labels within the drawing, and leaves out those that would run into the one before. */
function placeLabels(labels: readonly XLabel[], width: number): XLabel[] {
  // All count as wide as the widest, so that the remaining ones are evenly spaced.
  const distance = widestText(labels.map(({ text }) => text)) + MIN_X_LABEL_GAP;
  const placed: XLabel[] = [];
  for (const { x, text } of labels) {
    const half = textWidth(text) / 2;
    const inside = clamp(x, half, width - half);
    if (inside - (placed.at(-1)?.x ?? -Infinity) >= distance) placed.push({ x: inside, text });
  }
  return placed;
}

interface XLabelsProps {
  /** From left to right. */
  labels: readonly XLabel[];
  /** Of the drawing. */
  width: number;
  /** The foot of the plot. */
  bottom: number;
}

export function XLabels({ labels, width, bottom }: XLabelsProps) {
  return placeLabels(labels, width).map(({ x, text }) => (
    <Label key={x} data-mark="x-label" x={x} y={bottom + X_LABELS_HEIGHT - TEXT_MIDDLE}>
      {text}
    </Label>
  ));
}
