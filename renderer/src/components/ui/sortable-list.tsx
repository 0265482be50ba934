import {
  DndContext,
  type DndContextProps,
  KeyboardSensor,
  PointerSensor,
  type UniqueIdentifier,
  useSensor,
  useSensors,
} from '@dnd-kit/core';
import { SortableContext, useSortable, verticalListSortingStrategy } from '@dnd-kit/sortable';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { besideNextRow, closestRow } from './sortable-keys';

const POINTER = { activationConstraint: { distance: 4 } };
const KEYBOARD = { coordinateGetter: besideNextRow };

/** What a screen reader says; the library's own texts are English and read out ids. */
function useSpokenSorting(ids: readonly string[]): DndContextProps['accessibility'] {
  const { t } = useTranslation();
  const place = (id: UniqueIdentifier) => ({
    position: ids.indexOf(String(id)) + 1,
    count: ids.length,
  });
  return {
    screenReaderInstructions: { draggable: t('sorting.help') },
    announcements: {
      onDragStart: () => t('sorting.lifted'),
      onDragOver: ({ over }) => (over ? t('sorting.position', place(over.id)) : undefined),
      onDragEnd: ({ active, over }) => t('sorting.dropped', place((over ?? active).id)),
      onDragCancel: () => t('sorting.cancelled'),
    },
  };
}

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
  const sensors = useSensors(
    useSensor(PointerSensor, POINTER),
    useSensor(KeyboardSensor, KEYBOARD),
  );
  return (
    <DndContext
      sensors={sensors}
      collisionDetection={closestRow}
      accessibility={useSpokenSorting(ids)}
      onDragEnd={({ active, over }) => {
        if (over && over.id !== active.id) onMove(String(active.id), String(over.id));
      }}
    >
      <SortableContext items={ids} strategy={verticalListSortingStrategy} disabled={disabled}>
        {children}
      </SortableContext>
    </DndContext>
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
