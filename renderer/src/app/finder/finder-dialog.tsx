/*
 * Draws a dialog with a search field on top and the caller's list below it. The query, the
 * selection and the options belong to the caller; keys in the field are only translated into steps
 * and choices. The focus never has to enter the list, because the field names the selected option
 * through its element id.
 */
import { type KeyboardEvent, type ReactNode, useLayoutEffect } from 'react';
import { Dialog } from '@/components/ui/dialog';
import { UIcon } from '@/components/ui/uicon';
import { leadToNamedPage } from '../tabs/use-focus-of-tab';

interface FinderDialogProps {
  label: string;
  placeholder: string;
  query: string;
  onQueryChange: (query: string) => void;
  listId: string;
  /** The element id of the selected option. */
  selectedId: string | undefined;
  /**
   * Told the direction only; what happens at either end of the list is up to the caller.
   */
  onStep: (step: 1 | -1) => void;
  onChoose: () => void;
  onClose: () => void;
  /** At the right end of the field. */
  status?: ReactNode;
  children: ReactNode;
}

/** The frame of the palette and the search: a field that keeps the focus and steers a list. */
export function FinderDialog({
  label,
  placeholder,
  query,
  onQueryChange,
  listId,
  selectedId,
  onStep,
  onChoose,
  onClose,
  status,
  children,
}: FinderDialogProps) {
  // The effect returns the function instead of calling it, so it runs as the cleanup when the
  // dialog goes away, not when it opens.
  useLayoutEffect(() => leadToNamedPage, []);
  function onKeyDown(event: KeyboardEvent) {
    // During composition, Enter and the arrows belong to the input method, for example to pick a
    // character.
    if (event.nativeEvent.isComposing) return;
    if (event.key === 'ArrowDown') onStep(1);
    else if (event.key === 'ArrowUp') onStep(-1);
    else if (event.key === 'Enter') onChoose();
    else return;
    // Reached only for the three keys handled above. Otherwise the arrows would also move the text
    // cursor; other keys keep their normal effect.
    event.preventDefault();
  }
  return (
    <Dialog
      open
      aria-label={label}
      onClose={onClose}
      className="mt-[10vh] max-h-[min(640px,76vh)] max-w-160 self-start bg-floating"
      bodyClassName="flex min-h-0 flex-col"
    >
      <div className="flex h-13 shrink-0 items-center gap-3 border-hairline border-b px-5">
        <UIcon name="search" className="text-foreground-muted" />
        <input
          role="combobox"
          aria-label={label}
          aria-expanded
          aria-controls={listId}
          aria-activedescendant={selectedId}
          autoFocus
          autoComplete="off"
          spellCheck={false}
          placeholder={placeholder}
          value={query}
          onChange={({ target }) => onQueryChange(target.value)}
          onKeyDown={onKeyDown}
          className="h-full min-w-0 flex-1 bg-transparent text-sm outline-none placeholder:text-foreground-subtle"
        />
        {status}
      </div>
      {children}
    </Dialog>
  );
}
