import { useEffect, useRef } from 'react';
import { topDialogSurface } from '@/lib/dialog-surface';
import { useViewActive } from '@/lib/query/view-activity';

interface Layer {
  readonly close: () => void;
  /** What was the topmost dialog when the layer opened. */
  readonly dialog: Element | null;
}

/** The open layers, the one opened last at the end. */
const layers: Layer[] = [];

/** Handled before everything else in the page: the key closes the layer and nothing behind it. */
function onKeyDown(event: KeyboardEvent) {
  const layer = layers.at(-1);
  if (event.key !== 'Escape' || event.isComposing || !layer) return;
  const dialog = topDialogSurface();
  // A dialog opened since is above the layer and handles the key itself.
  if (dialog && dialog !== layer.dialog) return;
  event.preventDefault();
  event.stopImmediatePropagation();
  layer.close();
}

function add(layer: Layer) {
  if (layers.length === 0) window.addEventListener('keydown', onKeyDown, true);
  layers.push(layer);
  return () => {
    layers.splice(layers.indexOf(layer), 1);
    if (layers.length === 0) window.removeEventListener('keydown', onKeyDown, true);
  };
}

/** Closes a list, menu or card on Escape, the newest of several first. */
export function useLayerEscape(open: boolean, close: () => void) {
  const listens = useViewActive() && open;
  const latest = useRef(close);
  useEffect(() => {
    latest.current = close;
  });
  useEffect(() => {
    if (listens) return add({ close: () => latest.current(), dialog: topDialogSurface() });
  }, [listens]);
}
