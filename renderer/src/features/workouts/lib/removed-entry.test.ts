/*
 * Checks that text typed into an exercise is offered again once that exercise is gone, and that
 * focus alone offers nothing. Each test starts with a focused field inside the entry `lunge`.
 */
import { beforeEach, expect, it } from 'vitest';
import { useUnsavedWords } from '@/stores/unsaved-words';
import { noticeRemovedEntry } from './removed-entry';
import type { WorkoutStructure } from './structure-operations';

const structure = (...ids: readonly string[]) =>
  ({ days: [{ exercises: ids.map((id) => ({ id })) }] }) as unknown as WorkoutStructure;

const offered = () => [...useUnsavedWords.getState().keys()];

beforeEach(() => {
  // `true` replaces the state. Merging wouldn't empty the Map.
  useUnsavedWords.setState(new Map(), true);
  document.body.innerHTML =
    '<article data-entry="lunge" aria-label="Walking lunge"><input value="12" /></article>';
  // The function looks at `document.activeElement`, so the field needs real focus.
  document.querySelector('input')?.focus();
});

it('offers what was being typed into an exercise that a colleague has removed', () => {
  document.querySelector('input')?.dispatchEvent(new Event('input', { bubbles: true }));
  noticeRemovedEntry(structure('lunge', 'squat'), structure('squat'));
  expect(offered()).toEqual(['12']);
});

it('offers nothing of a field in which only the focus stood', () => {
  noticeRemovedEntry(structure('lunge', 'squat'), structure('squat'));
  expect(offered()).toEqual([]);
});
