import { useState } from 'react';

/** The ticked rows of a table. Toggling a fully ticked set unticks it; any other is completed. */
export function useRowSelection() {
  const [selectedIds, setSelectedIds] = useState<ReadonlySet<string>>(new Set());
  const onToggleAll = (ids: readonly string[]) =>
    setSelectedIds((before) =>
      ids.every((id) => before.has(id))
        ? new Set([...before].filter((id) => !ids.includes(id)))
        : new Set([...before, ...ids]),
    );
  return {
    selectedIds,
    onToggleAll,
    onToggle: (id: string) => onToggleAll([id]),
    select: (ids: readonly string[]) => setSelectedIds(new Set(ids)),
  };
}
