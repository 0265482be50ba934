/**
 * Moving a row of a vertical list with the arrow keys. A row's height may be many times that of its
 * neighbour, so neither step nor target can be told by the distance of their centres.
 */
import {
  type CollisionDetection,
  closestCenter,
  type KeyboardCoordinateGetter,
} from '@dnd-kit/core';
import { placesNow } from './drag-area';

const STEPS = new Map([
  ['ArrowUp', -1],
  ['ArrowDown', 1],
]);

/** Aligns the moved row with the far edge of the next one, where it will lie once dropped. */
export const besideNextRow: KeyboardCoordinateGetter = (event, { currentCoordinates, context }) => {
  const { active, over } = context;
  const places = placesNow(context.droppableContainers.getEnabled());
  const step = STEPS.get(event.code);
  const start = active && places.get(active.id);
  if (!step || !start) return undefined;
  event.preventDefault();
  const rows = [...places].toSorted(([, a], [, b]) => a.top - b.top);
  const place = rows.findIndex(([id]) => id === (over ?? active).id);
  const next = rows[place + step]?.[1];
  if (!next) return undefined;
  const y = next.top > start.top ? next.bottom - start.height : next.top;
  return { ...currentCoordinates, y };
};

/** The row under the pointer, or the one with which a key has aligned the moved row. */
export const closestRow: CollisionDetection = (drag) => {
  const { active, collisionRect, droppableContainers, droppableRects, pointerCoordinates } = drag;
  if (pointerCoordinates) return closestCenter(drag);
  const start = droppableRects.get(active.id);
  const edge = start && collisionRect.top > start.top ? 'bottom' : 'top';
  return droppableContainers
    .flatMap((droppableContainer) => {
      const { id } = droppableContainer;
      const rect = droppableRects.get(id);
      if (!rect) return [];
      const value = Math.abs(rect[edge] - collisionRect[edge]);
      return [{ id, data: { droppableContainer, value } }];
    })
    .toSorted((a, b) => a.data.value - b.data.value);
};
