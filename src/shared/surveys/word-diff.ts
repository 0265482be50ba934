import { diffArrays } from 'diff';

export interface WordDiffSegment {
  readonly kind: 'added' | 'removed' | 'common';
  readonly text: string;
}

/** Words, then sentences. The cost grows with the square of the edits, hence their limits. */
const GRAINS = [
  { split: (text: string) => text.match(/\s+|\S+/g) ?? [], maxEditLength: 700 },
  { split: (text: string) => text.split(/(?<=[.!?\n])/), maxEditLength: 300 },
];

/** Word by word. Long texts with little in common are compared by sentence, or as a whole. */
export function diffWords(previous: string, current: string): WordDiffSegment[] {
  for (const { split, maxEditLength } of GRAINS) {
    const changes = diffArrays(split(previous), split(current), { maxEditLength });
    if (!changes) continue;
    return changes.map(({ added, removed, value }) => ({
      kind: added ? 'added' : removed ? 'removed' : 'common',
      text: value.join(''),
    }));
  }
  return [
    { kind: 'removed', text: previous },
    { kind: 'added', text: current },
  ];
}

export const previousSegments = (segments: readonly WordDiffSegment[]) =>
  segments.filter(({ kind }) => kind !== 'added');

export const currentSegments = (segments: readonly WordDiffSegment[]) =>
  segments.filter(({ kind }) => kind !== 'removed');
