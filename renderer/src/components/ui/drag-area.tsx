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
function putBack({ target }: Event) {
  // Once it is dropped, this would only end the drag by mouse that takes the focus.
  const isHeld = target instanceof Element && target.matches('[aria-pressed=true]');
  if (isHeld) window.dispatchEvent(new Event('resize'));
}

/** Drag and drop among data that change meanwhile: a drop hits what lies under the pointer now. */
export function DragArea({ collisionDetection, onDragStart, ...context }: DragAreaProps) {
  return (
    <DndContext
      {...context}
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
