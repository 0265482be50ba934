import { useEffectEvent, useLayoutEffect, useState } from 'react';
import { topDialogSurface } from '@/lib/dialog-surface';
import {
  belongsToTextField,
  matchesShortcut,
  normalizeShortcut,
  parseShortcut,
} from '@/lib/input/shortcut';
import { useViewActive } from '@/lib/query/view-activity';
import { useShortcutStore } from '@/stores/shortcut-store';

export interface UseKeyboardOptions {
  readonly label?: string;
  readonly category?: string;
  readonly enabled?: boolean;
  readonly preventDefault?: boolean;
  readonly scope?: 'global';
}

const TEXT_FIELD =
  'textarea, [contenteditable]:not([contenteditable="false"]), input:not([type="checkbox"], [type="radio"], [type="range"], [type="button"], [type="submit"])';

const isInTextField = ({ target }: KeyboardEvent): boolean =>
  target instanceof Element && target.closest(TEXT_FIELD) !== null;

let instances = 0;

/** Binds a key combination such as `ctrl+k` while the caller is mounted and its view is shown. */
export function useKeyboard(
  keys: string,
  handler: (press: KeyboardEvent) => void,
  { label = keys, category, enabled = true, preventDefault = true }: UseKeyboardOptions = {},
): void {
  const [{ instance, combo }] = useState(() => ({
    instance: ++instances,
    combo: normalizeShortcut(keys),
  }));
  const listens = useViewActive() && enabled;
  const run = useEffectEvent(handler);
  const listensNow = useEffectEvent(() => listens);

  // Before the first paint: whoever sees the view can press its keys.
  useLayoutEffect(() => {
    const { register, unregister } = useShortcutStore.getState();
    register(combo, instance, {
      label,
      category,
      handler: (press) => run(press),
      enabled: listensNow(),
    });
    return () => unregister(combo, instance);
  }, [combo, instance, label, category]);

  useLayoutEffect(() => {
    useShortcutStore.getState().setEnabled(combo, instance, listens);
    if (!listens) return;
    const shortcut = parseShortcut(combo);
    const onKeyDown = (press: KeyboardEvent) => {
      if (!matchesShortcut(press, shortcut)) return;
      if (isInTextField(press) && belongsToTextField(shortcut)) return;
      if (preventDefault) press.preventDefault();
      // A question is answered first.
      if (topDialogSurface()?.role !== 'alertdialog') run(press);
    };
    // On the document: the key blocker of a sign-out listens on the window and must come first.
    document.addEventListener('keydown', onKeyDown, true);
    return () => document.removeEventListener('keydown', onKeyDown, true);
  }, [combo, instance, listens, preventDefault]);
}
