import { createContext, useCallback, useContext, useState } from 'react';
import { createPortal } from 'react-dom';
import { Button } from '@/components/ui/button';
import { GlyphButton } from '@/components/ui/glyph-button';
import { type IconName, UIcon } from '@/components/ui/uicon';
import { useViewActive } from '@/lib/query/view-activity';

interface ActionsPlace {
  readonly element: HTMLElement;
  readonly inWords: boolean;
}

export const SidebarActionsPlace = createContext<ActionsPlace | undefined>(undefined);

/** A place in the head of a sidebar or page, and the `ref` of what holds it there. */
export function useActionsPlace(inWords: boolean) {
  // Made here: a place that only the drawing brings would have all of it drawn twice.
  const [place] = useState<ActionsPlace>(() => ({
    element: document.createElement('div'),
    inWords,
  }));
  const takeIn = useCallback((node: Element | null) => node?.append(place.element), [place]);
  return { place, takeIn };
}

interface SidebarAction {
  readonly icon: IconName;
  readonly label: string;
  readonly onClick: () => void;
}

/** What a list offers, in the head of what shows it: glyphs in a sidebar, words in a page. */
export function SidebarActions({ actions }: { actions: readonly SidebarAction[] }) {
  const place = useContext(SidebarActionsPlace);
  const isShown = useViewActive();
  if (!place || !isShown) return null;
  const buttons = actions.map(({ icon, label, onClick }, index) =>
    place.inWords ? (
      <Button key={label} variant={index === 0 ? 'primary' : 'secondary'} onClick={onClick}>
        <UIcon name={icon} size={14} />
        {label}
      </Button>
    ) : (
      <GlyphButton key={label} icon={icon} label={label} onClick={onClick} />
    ),
  );
  return createPortal(buttons, place.element);
}
