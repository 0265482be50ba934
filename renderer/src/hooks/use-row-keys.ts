import { type FocusEvent, type KeyboardEvent, useState } from 'react';

const rowOf = (target: EventTarget): HTMLElement | null =>
  target instanceof HTMLElement && target.dataset.row ? target : null;

/**
 * Makes the rows of a list one stop of the Tab key; the arrows, Home and End lead from row to row,
 * and the arrow down leads into them from a field above. Each row bears its id as `data-row`, and
 * only that of the returned `tabStop` has the `tabIndex` 0, all others −1.
 */
export function useRowKeys(ids: readonly string[], currentId: string | undefined) {
  const [focusedId, setFocusedId] = useState<string>();
  const tabStop = [focusedId, currentId].find((id) => id && ids.includes(id)) ?? ids[0];

  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    const rows = [...event.currentTarget.querySelectorAll<HTMLElement>('[data-row]')];
    const row = rowOf(event.target);
    const at = row ? rows.indexOf(row) : -1;
    const goal = {
      ArrowDown: at + 1,
      ...(row && { ArrowUp: at - 1, Home: 0, End: rows.length - 1 }),
    }[event.key];
    const next = rows[goal ?? -1];
    if (!next) return;
    event.preventDefault();
    next.focus();
  };
  const onFocus = ({ target }: FocusEvent) => {
    const row = rowOf(target);
    if (row) setFocusedId(row.dataset.row);
  };
  return { tabStop, listProps: { onKeyDown, onFocus } };
}
