// biome-ignore-all lint/a11y/useKeyWithClickEvents lint/a11y/useFocusableInteractive: the focus and the keys stay with the input
import { containsText } from '@shared/text/contains-text';
import { type KeyboardEvent, useId, useRef, useState } from 'react';
import { AnchoredPopover, Input, type InputProps } from '@/components/ui';
import { useLayerEscape } from '@/components/ui/use-layer-escape';
import { filterSupplementNames } from '../lib/filter-supplement-names';

interface SuggestionInputProps extends Omit<InputProps, 'value' | 'onChange'> {
  value: string;
  suggestions: readonly string[];
  onChange: (text: string) => void;
}

/**
 * Free text with suggestions. Unlike in a select, only the arrow keys highlight a row: Enter saves
 * what was typed, also while the pointer rests on the list.
 */
export function SuggestionInput({ suggestions, onChange, ...field }: SuggestionInputProps) {
  const id = useId();
  const inputRef = useRef<HTMLInputElement>(null);
  const [isWanted, setWanted] = useState(false);
  const [active, setActive] = useState(-1);
  const isOpen = isWanted && suggestions.length > 0;
  const highlighted = isOpen ? suggestions[active] : undefined;

  function show(wanted: boolean): void {
    setWanted(wanted);
    setActive(-1);
  }
  function pick(text: string): void {
    onChange(text);
    show(false);
  }
  function onKeyDown(event: KeyboardEvent): void {
    if (event.nativeEvent.isComposing) return;
    if (event.key === 'Enter' && highlighted !== undefined) {
      event.preventDefault();
      pick(highlighted);
    } else if (isOpen && (event.key === 'ArrowDown' || event.key === 'ArrowUp')) {
      event.preventDefault();
      // The typed text is a stop on the way round.
      const stops = suggestions.length + 1;
      const next = ((active + 1 + (event.key === 'ArrowDown' ? 1 : stops - 1)) % stops) - 1;
      setActive(next);
      document.getElementById(`${id}-${next}`)?.scrollIntoView({ block: 'nearest' });
    }
  }
  useLayerEscape(isOpen, () => show(false));

  return (
    <>
      <Input
        {...field}
        ref={inputRef}
        role="combobox"
        autoComplete="off"
        aria-autocomplete="list"
        aria-expanded={isOpen}
        aria-controls={isOpen ? id : undefined}
        aria-activedescendant={highlighted === undefined ? undefined : `${id}-${active}`}
        // A refused field gets the focus to be read: the list would cover the reason below it.
        onFocus={() => show(!field.error)}
        // A typed "g" would stay where the keys had led to "mg".
        onBlur={() => (highlighted === undefined ? show(false) : pick(highlighted))}
        onKeyDown={onKeyDown}
        onChange={({ target }) => {
          onChange(target.value);
          show(true);
        }}
      />
      {isOpen && (
        <AnchoredPopover
          anchorRef={inputRef}
          matchAnchorWidth
          maxHeight={240}
          className="rounded-control"
          onMouseDown={(event) => event.preventDefault()}
        >
          <div id={id} role="listbox" className="p-1">
            {suggestions.map((text, index) => (
              <div
                key={text}
                id={`${id}-${index}`}
                role="option"
                aria-selected={index === active}
                onClick={() => pick(text)}
                className="cursor-pointer truncate rounded-inner px-2 leading-7 aria-selected:bg-highlight"
              >
                {text}
              </div>
            ))}
          </div>
        </AnchoredPopover>
      )}
    </>
  );
}

export const SupplementNameCombobox = (props: Omit<SuggestionInputProps, 'suggestions'>) => (
  <SuggestionInput {...props} suggestions={filterSupplementNames(props.value)} />
);

/** The texts that contain the typed one, without that one itself. */
export const completionsOf = (typed: string, texts: readonly string[]): string[] =>
  texts.filter((text) => text !== typed && containsText(typed, text));
