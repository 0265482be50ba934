import { KeyboardSensor, PointerSensor, useSensor, useSensors } from '@dnd-kit/core';
import { SortableContext, useSortable, verticalListSortingStrategy } from '@dnd-kit/sortable';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { DragArea } from './drag-area';
import { besideNextRow, closestRow } from './sortable-keys';
import { useSpokenDrag } from './use-spoken-drag';

const POINTER = { activationConstraint: { distance: 4 } };
const KEYBOARD = { coordinateGetter: besideNextRow };

interface SortableListProps {
  /** A new array redraws every row, so keep it while the order stays the same. */
  ids: string[];
  disabled?: boolean;
  /** Called when a row is dropped on another one. */
  onMove: (movedId: string, targetId: string) => void;
  children: ReactNode;
}

/** Rows that are reordered by pointer or keyboard. Each row calls `useSortableRow`. */
export function SortableList({ ids, disabled = false, onMove, children }: SortableListProps) {
  const { t } = useTranslation();
  const spoken = useSpokenDrag((id) =>
    t('sorting.position', { position: ids.indexOf(String(id)) + 1, count: ids.length }),
  );
  const sensors = useSensors(
    useSensor(PointerSensor, POINTER),
    useSensor(KeyboardSensor, KEYBOARD),
  );
  return (
    <DragArea
      sensors={sensors}
      collisionDetection={closestRow}
      accessibility={spoken}
      onDragEnd={({ active, over }) => {
        const [moved, target] = [String(active.id), String(over?.id)];
        // Either may have been deleted while it was dragged.
        if (moved !== target && ids.includes(moved) && ids.includes(target)) onMove(moved, target);
      }}
    >
      <SortableContext items={ids} strategy={verticalListSortingStrategy} disabled={disabled}>
        {children}
      </SortableContext>
    </DragArea>
  );
}

/** Returns the props for a row's element and for the button by which it is dragged. */
export function useSortableRow(options: Parameters<typeof useSortable>[0]) {
  const { t } = useTranslation();
  const sortable = useSortable({
    ...options,
    attributes: { roleDescription: t('sorting.handle') },
  });
  const { transform, transition } = sortable;
  return {
    rowProps: {
      ref: sortable.setNodeRef,
      style: { transform: transform ? `translateY(${transform.y}px)` : undefined, transition },
    },
    handleProps: {
      ref: sortable.setActivatorNodeRef,
      ...sortable.attributes,
      ...sortable.listeners,
    },
    isDragging: sortable.isDragging,
  };
}
