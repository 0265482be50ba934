export interface ParsedShortcut {
  readonly alt: boolean;
  /** The Command key on macOS. */
  readonly ctrl: boolean;
  readonly meta: boolean;
  readonly shift: boolean;
  /** In lower case. */
  readonly key: string;
}

type KeyPress = Pick<KeyboardEvent, 'key' | 'code' | 'altKey' | 'ctrlKey' | 'metaKey' | 'shiftKey'>;

const MODIFIERS = ['alt', 'ctrl', 'meta', 'shift'] as const;

const MODIFIER_ALIASES: Readonly<Record<string, string>> = {
  control: 'ctrl',
  cmd: 'meta',
  command: 'meta',
};

const KEY_ALIASES: Readonly<Record<string, string>> = {
  esc: 'escape',
  space: ' ',
  up: 'arrowup',
  down: 'arrowdown',
  left: 'arrowleft',
  right: 'arrowright',
};

const MAC_NAMES: Readonly<Record<string, string>> = { ctrl: 'cmd', meta: 'cmd', alt: 'option' };

const isMac = (): boolean => window.desktopApi?.platform === 'darwin';

export function parseShortcut(text: string): ParsedShortcut {
  const parts = text
    .toLowerCase()
    .split('+')
    .map((part) => MODIFIER_ALIASES[part.trim()] ?? part.trim());
  return {
    alt: parts.includes('alt'),
    ctrl: parts.includes('ctrl'),
    meta: parts.includes('meta'),
    shift: parts.includes('shift'),
    key: parts.findLast((part) => !MODIFIERS.some((modifier) => modifier === part)) ?? '',
  };
}

/** Lower case, the modifiers in alphabetical order, the key last. */
export function normalizeShortcut(text: string): string {
  const parsed = parseShortcut(text);
  return [...MODIFIERS.filter((modifier) => parsed[modifier]), parsed.key].join('+');
}

/** As the user reads it: "Ctrl+Shift+F". */
export function formatShortcut(text: string, mac = isMac()): string {
  const parts = normalizeShortcut(text).split('+');
  const named =
    mac && !parts.includes('tab') ? parts.map((part) => MAC_NAMES[part] ?? part) : parts;
  return named.map((part) => part.charAt(0).toUpperCase() + part.slice(1)).join('+');
}

/** In lower case. Greek has no K: there the key's place counts. */
export const typedKey = ({ key, code }: Pick<KeyPress, 'key' | 'code'>): string =>
  (key > '~' && code.startsWith('Key') ? code.slice(3) : key).toLowerCase();

export function matchesShortcut(press: KeyPress, wanted: ParsedShortcut): boolean {
  // Command+Tab never reaches a page, so there the real Control key has to serve.
  const usesCommand = isMac() && wanted.ctrl && !(wanted.key === 'tab' && press.ctrlKey);
  return (
    press.ctrlKey === (wanted.ctrl && !usesCommand) &&
    press.metaKey === (wanted.meta || usesCommand) &&
    press.altKey === wanted.alt &&
    press.shiftKey === wanted.shift &&
    typedKey(press) === (KEY_ALIASES[wanted.key] ?? wanted.key)
  );
}

/** Whether a text field needs these keys itself: for typing, its own undo, or moving by words. */
export function belongsToTextField({ alt, ctrl, meta, key }: ParsedShortcut): boolean {
  if (ctrl || meta) return key === 'z';
  return !alt || (isMac() && (key === 'arrowleft' || key === 'arrowright'));
}
