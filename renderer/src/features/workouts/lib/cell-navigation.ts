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
const rowsOf = (table: Element) => [...table.querySelectorAll('[data-set-row]')];

export const focusLastRow = (table: Element): void => cellsOf(rowsOf(table).at(-1))[0]?.focus();

/** Arrows and Enter move through the set table as in a spreadsheet; below its end is "Add set". */
export function moveBetweenCells(event: KeyboardEvent<HTMLElement>): void {
  const { target, currentTarget: table, ctrlKey, metaKey, altKey } = event;
  if (!isCell(target) || ctrlKey || metaKey || altKey || event.nativeEvent.isComposing) return;
  const step = stepOf(event, target);
  if (!step) return;
  const rows = rowsOf(table);
  const row = rows.findIndex((each) => each.contains(target));
  const column = cellsOf(rows[row]).indexOf(target);
  const next =
    row + step[0] === rows.length
      ? table.querySelector<HTMLElement>('[data-add-row]')
      : cellsOf(rows[row + step[0]])[column + step[1]];
  if (!next) return;
  event.preventDefault();
  next.focus();
}
