/*
 * Drives the undo store through its public functions and compares both stacks as strings of
 * labels, most recent first. The account reset after each test empties the shared store for the
 * next one.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { resetAccount } from './account-reset';
import { useUndoStore } from './undo-store';

const history = useUndoStore.getState;
const push = (label: string, undo: () => unknown = () => {}) =>
  history().pushUndo({ label, undo, redo() {} });
const stacks = () =>
  [history().undoStack, history().redoStack].map((stack) =>
    stack.map(({ label }) => label).join(''),
  );

afterEach(resetAccount);

it('undoes and redoes, and clears what could be redone on a new action', async () => {
  for (const label of 'abc') push(label);
  await history().undo();
  await history().undo();
  await history().redo();
  // Pushing a, b, c gives 'cba'; two undos leave 'a' and 'bc', and the redo moves b back.
  expect(stacks()).toEqual(['ba', 'c']);
  for (let count = 0; count < 60; count += 1) push('x');
  expect(stacks()).toEqual(['x'.repeat(50), '']);
});

it('keeps an entry whose undo failed', async () => {
  push('a', () => Promise.reject(new Error('offline')));
  await history().undo();
  expect([stacks(), history().canUndo()]).toEqual([['a', ''], true]);
});

it.each([
  ['a new action', () => push('b'), ['b', 'a']],
  ['a second undo', () => void history().undo(), ['', 'a']],
  ['a sign-out', resetAccount, ['', '']],
])('is not confused by %s during an undo', async (_, meanwhile, expected) => {
  const undo = vi.fn(async () => {});
  push('a', undo);
  const undone = history().undo();
  // Runs while the undo is still pending, because `undone` has not been awaited yet. The expected
  // pair is the undo stack, then the redo stack.
  meanwhile();
  await undone;
  expect(stacks()).toEqual(expected);
  expect(undo).toHaveBeenCalledOnce();
});
