import { isOneOf } from '@shared/core/guards';
import { type KeyboardEvent, type RefObject, useEffect, useId, useRef, useState } from 'react';
import { ignoreQuickPress } from '@/lib/input/double-click';
import { findTyped, type ListEntry, STEP_KEYS, stepFrom } from './listbox-keys';
import { useLayerEscape } from './use-layer-escape';
import { useOutsidePress } from './use-outside-press';

/** How long a pause may be within one typed word. */
const TYPING_PAUSE_MS = 600;

interface ListboxOptions<E extends ListEntry> {
  readonly entries: readonly E[];
  readonly value: string | null | undefined;
  readonly onPick: (entry: E) => void;
  readonly onClose?: () => void;
  readonly disabled?: boolean | undefined;
  /** The list's anchor; presses there don't count as outside. */
  readonly anchorRef: RefObject<HTMLElement | null>;
  /** The keys come from a text field, which needs letters, spaces, Home and End itself. */
  readonly inTextField?: boolean;
}

/**
 * An open or closed list of entries with one of them active, operated by keyboard from an element
 * that keeps the focus. Render it with `OptionList` and `ListOption`.
 */
export function useListbox<E extends ListEntry>({
  entries,
  value,
  onPick,
  onClose,
  disabled,
  anchorRef,
  inTextField = false,
}: ListboxOptions<E>) {
  const id = useId();
  const listRef = useRef<HTMLDivElement>(null);
  const [open, setOpen] = useState(false);
  const [activeValue, setActiveValue] = useState<string | null>();
  const [sought, setSought] = useState('');
  const [ledBy, setLedBy] = useState<'keys' | 'pointer' | null>(null);
  const typed = useRef({ text: '', at: -Infinity });

  const found = entries.findIndex((entry) => entry.value === activeValue);
  // Whoever types "Lena" doesn't mean Helena, who comes first.
  const first = Math.max(findTyped(entries, -1, sought), stepFrom(entries, -1, 'Home'));
  const active = found >= 0 ? found : first;

  /** The entries changed: the one that was typed is active, and meant if a search found it. */
  const restart = (search: string) => {
    setSought(search.trim());
    setLedBy(search.trim() ? 'keys' : null);
    setActiveValue(null);
  };
  const show = () => {
    restart('');
    setActiveValue(value);
    setOpen(true);
  };
  const close = () => {
    if (!open) return;
    setOpen(false);
    onClose?.();
  };
  const pick = (index: number) => {
    const entry = entries[index];
    if (!entry || entry.disabled) return;
    onPick(entry);
    close();
  };
  const lead = (index: number, by: 'keys' | 'pointer') => {
    setLedBy(by);
    setActiveValue(entries[index]?.value);
  };
  const isTyping = () => performance.now() - typed.current.at < TYPING_PAUSE_MS;
  const type = (letter: string) => {
    typed.current = {
      text: (isTyping() ? typed.current.text : '') + letter,
      at: performance.now(),
    };
    const match = findTyped(entries, open ? active : -1, typed.current.text);
    if (match < 0) return close();
    if (!open) show();
    lead(match, 'keys');
  };

  const onKeyDown = (event: KeyboardEvent) => {
    const { key } = event;
    if (event.nativeEvent.isComposing || event.ctrlKey || event.metaKey) return;
    const isLetter = key.length === 1 && (key !== ' ' || isTyping());
    const isMove = isOneOf(STEP_KEYS, key) && !(inTextField && (key === 'Home' || key === 'End'));
    if (isLetter && inTextField) {
      if (!open) show(); // the letter itself goes into the list's own field
    } else if (isLetter) {
      event.preventDefault(); // a space would press the button
      type(key);
    } else if (isMove) {
      event.preventDefault();
      if (!open) show();
      else if (active >= 0) lead(stepFrom(entries, active, key), 'keys');
    } else if (open && (key === 'Enter' || (key === ' ' && !inTextField))) {
      event.preventDefault();
      pick(active);
    } else if (open && key === 'Tab') {
      // Hovering over an entry doesn't choose it.
      if (ledBy !== 'keys') close();
      else if (active >= 0) pick(active);
      // Nothing is found: the value typed next would belong to the choice from before.
      else event.preventDefault();
    }
  };

  useLayerEscape(open, close);
  useOutsidePress(open, [anchorRef, listRef], close);
  useEffect(() => {
    if (disabled) close(); // also when that happens under an open list
  });

  return {
    open,
    show,
    close,
    toggle() {
      // A second Enter would pick the first entry, unseen.
      ignoreQuickPress();
      if (open) close();
      else show();
    },
    restart,
    onKeyDown,
    anchorRef,
    listRef,
    listId: `${id}-list`,
    optionId: (index: number) => `${id}-${index}`,
    active: open ? active : -1,
    isChosen: (index: number) => entries[index]?.value === value,
    /** The pointer leads: the list must not scroll by itself. */
    pointed: ledBy === 'pointer',
    point: (index: number) => lead(index, 'pointer'),
    pick,
  };
}

export type Listbox = ReturnType<typeof useListbox>;

/** The ARIA attributes of the element that opens and operates the list. */
export function comboboxAttributes({ open, listId, optionId, active }: Listbox) {
  return {
    role: 'combobox',
    'aria-haspopup': 'listbox',
    'aria-expanded': open,
    'aria-controls': open ? listId : undefined,
    'aria-activedescendant': active >= 0 ? optionId(active) : undefined,
  } as const;
}
