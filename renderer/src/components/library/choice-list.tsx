/*
 * Draws items as a scrolling group of native radio buttons, which brings arrow keys and single
 * choice from the browser. The choice itself is the caller's: a click reports an id, and the mark
 * moves when `selectedId` comes back changed.
 */
import { type ReactNode, useId } from 'react';

interface ChoiceListProps {
  label: string;
  items: readonly { id: string; name: string; description: ReactNode }[];
  /**
   * Null, or an id that isn't among the items, leaves all of them unmarked.
   */
  selectedId: string | null;
  onSelect: (id: string) => void;
}

/**
 * Choosing the marked item again reports nothing, as a radio button fires no change then. The
 * title gives the name in full where the row cuts it off.
 */
export function ChoiceList({ label, items, selectedId, onSelect }: ChoiceListProps) {
  // A name of its own for each list, without which two lists in one form would share a single
  // choice.
  const group = useId();
  return (
    <div role="radiogroup" aria-label={label} className="-mx-2 max-h-64 overflow-y-auto">
      {items.map(({ id, name, description }) => (
        <label
          key={id}
          title={name}
          className="flex h-8 items-center gap-3 rounded-control px-2 -outline-offset-2 hover:bg-surface-2 has-checked:bg-surface-2 has-focus-visible:outline-2"
        >
          <input
            type="radio"
            name={group}
            className="size-4 accent-accent"
            checked={id === selectedId}
            onChange={() => onSelect(id)}
          />
          <span className="max-w-2/3 shrink-0 truncate font-medium">{name}</span>
          <span className="flex-1 truncate text-foreground-muted">{description}</span>
        </label>
      ))}
    </div>
  );
}
