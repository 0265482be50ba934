import { type FocusEvent, type KeyboardEvent, useState } from 'react';

export interface RowKeyProps {
  readonly 'data-row': string;
  readonly tabIndex: number;
}

const isTextField = (target: EventTarget) =>
  target instanceof HTMLInputElement && target.type === 'text';

const rowOf = (target: EventTarget): HTMLElement | null =>
  target instanceof HTMLElement && target.dataset.row ? target : null;

/**
 * Makes the rows of a list one stop of the Tab key; the arrows, Home and End lead from row to row,
 * and the arrow down or Enter leads into them from a search field above. Each row takes its
 * `rowProps`.
 */
export function useRowKeys(ids: readonly string[], currentId: string | undefined) {
  const [focusedId, setFocusedId] = useState<string>();
  const tabStop = [focusedId, currentId].find((id) => id && ids.includes(id)) ?? ids[0];

  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    // A popover that one of the controls has opened is elsewhere in the document.
    if (!(event.target instanceof Node && event.currentTarget.contains(event.target))) return;
    const rows = [...event.currentTarget.querySelectorAll<HTMLElement>('[data-row]')];
    const row = rowOf(event.target);
    const at = row ? rows.indexOf(row) : -1;
    const goal = {
      ArrowDown: at + 1,
      ...(row && { ArrowUp: at - 1, Home: 0, End: rows.length - 1 }),
      ...(isTextField(event.target) && { Enter: 0 }),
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
  const rowProps = (id: string): RowKeyProps => ({
    'data-row': id,
    tabIndex: id === tabStop ? 0 : -1,
  });
  return { tabStop, rowProps, listProps: { onKeyDown, onFocus } };
}
