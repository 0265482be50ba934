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

/** Keeps labels within the drawing, and only every nth where they would run into each other. */
function placeLabels(labels: readonly XLabel[], width: number) {
  const boxes = labels.map(({ x, text }) => {
    const half = textWidth(text) / 2;
    return { text, half, x: clamp(x, half, width - half) };
  });
  for (let stride = 1; ; stride += 1) {
    const kept = boxes.filter((_, index) => index % stride === 0);
    const collides = kept.some(({ x, half }, index) => {
      const next = kept[index + 1];
      return next && x + half + MIN_X_LABEL_GAP > next.x - next.half;
    });
    if (!collides) return kept;
  }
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
