import { diffArrays } from 'diff';

export interface WordDiffSegment {
  readonly kind: 'added' | 'removed' | 'common';
  readonly text: string;
}

/** The cost grows with the square of the edits; this many still take only a few frames. */
const MAX_EDITS = 1000;

const words = (text: string) => text.match(/\s+|\S+/g) ?? [];
const sentences = (text: string) => text.split(/(?<=[.!?\n])/);

/** Word by word. Long texts with little in common are compared by sentence, or as a whole. */
export function diffWords(previous: string, current: string): WordDiffSegment[] {
  for (const split of [words, sentences]) {
    const changes = diffArrays(split(previous), split(current), { maxEditLength: MAX_EDITS });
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
