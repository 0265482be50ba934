import type { DndContextProps, UniqueIdentifier } from '@dnd-kit/core';
import { useTranslation } from 'react-i18next';

/**
 * What a screen reader says during a drag, with the name of each place to drop at; the library's
 * own texts are English and read out ids.
 */
export function useSpokenDrag(
  nameOf: (place: UniqueIdentifier) => string,
): DndContextProps['accessibility'] {
  const { t } = useTranslation();
  return {
    // It would take the focus from whatever has it by then.
    restoreFocus: false,
    screenReaderInstructions: { draggable: t('sorting.help') },
    announcements: {
      onDragStart: () => t('sorting.lifted'),
      onDragOver: ({ over }) => (over ? nameOf(over.id) : undefined),
      onDragEnd: ({ over }) =>
        over ? t('sorting.dropped', { place: nameOf(over.id) }) : t('sorting.cancelled'),
      onDragCancel: () => t('sorting.cancelled'),
    },
  };
}
