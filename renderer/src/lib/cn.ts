import { extendTailwindMerge } from 'tailwind-merge';

/** Names of our own theme that could be read as something else. */
const merge = extendTailwindMerge({
  extend: {
    theme: {
      container: ['rows'],
      text: ['4xs', '3xs', '2xs', 'xs-tight'],
      radius: ['inner', 'control', 'card', 'dialog'],
      shadow: ['floating'],
    },
    classGroups: {
      z: [
        {
          z: [
            'sticky',
            'dropdown',
            'overlay',
            'modal',
            'popover',
            'context-menu',
            'tooltip',
            'toast',
          ],
        },
      ],
    },
  },
});

/** Joins class names. Of two that contradict each other the later one wins. */
export const cn = (...classes: (string | false | null | undefined)[]): string => merge(classes);
