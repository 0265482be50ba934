import {
  type CollisionDetection,
  DndContext,
  type DndContextProps,
  type DroppableContainer,
  getClientRect,
} from '@dnd-kit/core';
import { flushSync } from 'react-dom';

interface DragAreaProps extends DndContextProps {
  collisionDetection: CollisionDetection;
}

/**
 * The library puts back what the keys hold only when the window changes, and then takes the focus
 * from whatever has it by then.
 */
const putBack = () => flushSync(() => window.dispatchEvent(new Event('resize')));

/** Drag and drop among data that change meanwhile: a drop hits what lies under the pointer now. */
export function DragArea({ collisionDetection, onDragStart, ...context }: DragAreaProps) {
  return (
    <DndContext
      {...context}
      onDragStart={(event) => {
        // Otherwise the keys go on moving it while something is typed elsewhere.
        window.addEventListener('pointerdown', putBack, { capture: true, once: true });
        onDragStart?.(event);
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
