import { type FocusEvent, type KeyboardEvent, useState } from 'react';
import { isBehind } from '@/lib/dialog-surface';
import { ignoreQuickPress } from '@/lib/input/double-click';

export interface RowKeyProps {
  readonly 'data-row': string;
  readonly tabIndex: number;
}

const isField = (target: Node) =>
  target instanceof Element && target.matches('input:not([type=checkbox]), textarea');

/** To `take` a row that is a control. */
export const pressRow = (row: HTMLElement): void => row.click();

const rowOf = (target: EventTarget): HTMLElement | null =>
  target instanceof HTMLElement && target.dataset.row ? target : null;

/**
 * Makes the rows of a list one stop of the Tab key; the arrows, Home and End lead from row to row,
 * and the arrow down or Enter leads into them from a search field above. From a button between two
 * rows the arrow down leads to the next one; a form there has its keys to itself. Each row takes its
 * `rowProps`. With `take`, Enter in the search field takes the first row instead of leading to it.
 */
export function useRowKeys(
  ids: readonly string[],
  currentId: string | undefined,
  take?: (row: HTMLElement) => void,
) {
  const [focusedId, setFocusedId] = useState<string>();
  const tabStop = [focusedId, currentId].find((id) => id && ids.includes(id)) ?? ids[0];

  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    // A popover that one of the controls has opened is elsewhere in the document.
    const { target } = event;
    if (!(target instanceof Node && event.currentTarget.contains(target))) return;
    const rows = [...event.currentTarget.querySelectorAll<HTMLElement>('[data-row]')];
    const row = rowOf(target);
    const at = rows.findLastIndex((each) => each === target || isBehind(each, target));
    if (at >= 0 && (isField(target) || event.defaultPrevented)) return;
    if (take && rows[0] && at < 0 && event.key === 'Enter' && target instanceof HTMLInputElement) {
      event.preventDefault();
      if (event.nativeEvent.isComposing) return;
      take(rows[0]);
      // A second one would take it back, or press what has the focus now.
      ignoreQuickPress();
      // The next name replaces this one, where the field stays.
      target.select();
      return;
    }
    const goal = {
      ArrowDown: at + 1,
      ...(row && { ArrowUp: at - 1, Home: 0, End: rows.length - 1 }),
      ...(isField(target) && { Enter: 0 }),
    }[event.key];
    const next = rows[goal ?? -1];
    // At the first and the last row, the page would scroll away from the focus.
    if (next || (row && goal !== undefined)) event.preventDefault();
    next?.focus();
  };
  const onFocus = ({ target }: FocusEvent) => {
    const row = rowOf(target);
    if (row) setFocusedId(row.dataset.row);
  };
  const rowProps = (id: string): RowKeyProps => ({
    'data-row': id,
    tabIndex: id === tabStop ? 0 : -1,
  });
  return { tabStop, rowProps, listProps: { onKeyDown, onFocus } };
}
