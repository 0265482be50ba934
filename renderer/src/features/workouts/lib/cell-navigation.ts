import type { KeyboardEvent } from 'react';

type Cell = HTMLInputElement | HTMLTextAreaElement;

const isCell = (element: unknown): element is Cell =>
  (element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement) &&
  'cell' in element.dataset;

/** Rows and columns to move by. Keys that the caret or a note's line breaks need are left alone. */
function stepOf({ key, shiftKey }: KeyboardEvent, cell: Cell): readonly [number, number] | null {
  const { value, selectionStart, selectionEnd } = cell;
  if (key === 'Enter') {
    if (!shiftKey) return [1, 0];
    return cell instanceof HTMLTextAreaElement ? null : [-1, 0];
  }
  if (shiftKey) return null;
  if (key === 'ArrowUp' && !value.slice(0, selectionStart ?? 0).includes('\n')) return [-1, 0];
  if (key === 'ArrowDown' && !value.slice(selectionEnd ?? 0).includes('\n')) return [1, 0];
  if (key === 'ArrowLeft' && selectionStart === 0) return [0, -1];
  if (key === 'ArrowRight' && selectionEnd === value.length) return [0, 1];
  return null;
}

const cellsOf = (row: Element | undefined) =>
  [...(row?.querySelectorAll('[data-cell]') ?? [])].filter(isCell);
const rowsOf = (part: Element) => [...part.querySelectorAll('[data-set-row]')];

export const focusLastRow = (table: Element): void => cellsOf(rowsOf(table).at(-1))[0]?.focus();

/**
 * Arrows and Enter move through the sets of a day's exercises as through one spreadsheet; below its
 * end is "Add set".
 */
export function moveBetweenCells(event: KeyboardEvent<HTMLElement>): void {
  const { target, currentTarget: day, ctrlKey, metaKey, altKey } = event;
  if (!isCell(target) || ctrlKey || metaKey || altKey || event.nativeEvent.isComposing) return;
  const step = stepOf(event, target);
  if (!step) return;
  const rows = rowsOf(day);
  const [down, right] = step;
  const cells = cellsOf(rows[rows.findIndex((row) => row.contains(target)) + down]);
  const next = right
    ? cells[cells.indexOf(target) + right]
    : // Another exercise may lack the column.
      (cells.find(({ dataset }) => dataset.cell === target.dataset.cell) ??
      cells[0] ??
      (down > 0 && [...day.querySelectorAll<HTMLElement>('[data-add-row]')].at(-1)));
  if (!next) return;
  event.preventDefault();
  next.focus();
}
