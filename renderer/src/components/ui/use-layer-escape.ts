import { useEffect, useRef } from 'react';

type Close = () => void;

/** The open layers, the one opened last at the end. */
const layers: Close[] = [];

/** Heard before everything else in the page: the key closes the layer and nothing behind it. */
function onKeyDown(event: KeyboardEvent) {
  if (event.key !== 'Escape' || event.isComposing) return;
  event.preventDefault();
  event.stopImmediatePropagation();
  layers.at(-1)?.();
}

function add(layer: Close) {
  if (layers.length === 0) window.addEventListener('keydown', onKeyDown, true);
  layers.push(layer);
  return () => {
    layers.splice(layers.indexOf(layer), 1);
    if (layers.length === 0) window.removeEventListener('keydown', onKeyDown, true);
  };
}

/** Closes a list, menu or card on Escape, the newest of several first. */
export function useLayerEscape(open: boolean, close: Close) {
  const latest = useRef(close);
  useEffect(() => {
    latest.current = close;
  });
  useEffect(() => (open ? add(() => latest.current()) : undefined), [open]);
}
