import {
  type CollisionDetection,
  DndContext,
  type DndContextProps,
  type DroppableContainer,
  getClientRect,
} from '@dnd-kit/core';

interface DragAreaProps extends DndContextProps {
  collisionDetection: CollisionDetection;
}

/** Drag and drop among data that change meanwhile: a drop hits what lies under the pointer now. */
export function DragArea({ collisionDetection, ...context }: DragAreaProps) {
  return (
    <DndContext
      {...context}
      collisionDetection={(drag) =>
        collisionDetection({ ...drag, droppableRects: placesNow(drag.droppableContainers) })
      }
    />
  );
}

/** The library measures them as a drag begins, and misses that a row has arrived further up. */
export const placesNow = (containers: readonly DroppableContainer[]) =>
  new Map(
    containers.flatMap(({ id, node }) =>
      node.current ? [[id, getClientRect(node.current, { ignoreTransform: true })]] : [],
    ),
  );
