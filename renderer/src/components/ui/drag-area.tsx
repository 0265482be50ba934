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

/** The library puts back what the keys hold only when the window changes. */
const putBack = () => window.dispatchEvent(new Event('resize'));

/** Drag and drop among data that change meanwhile: a drop hits what lies under the pointer now. */
export function DragArea({
  collisionDetection,
  accessibility,
  onDragStart,
  ...context
}: DragAreaProps) {
  return (
    <DndContext
      {...context}
      // Afterwards it would take the focus from whatever has it by then.
      accessibility={{ ...accessibility, restoreFocus: false }}
      onDragStart={(event) => {
        onDragStart?.(event);
        // Otherwise the keys go on moving it while something is typed elsewhere.
        if (event.activatorEvent instanceof KeyboardEvent)
          event.activatorEvent.target?.addEventListener('focusout', putBack, { once: true });
      }}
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
