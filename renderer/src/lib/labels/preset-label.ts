import { i18n } from '@/i18n';
import { words } from './preset-label.words';

/** The server knows a system preset by its English name alone. */
const KEY_BY_NAME = new Map(
  Object.entries(words.analytics.explorer.systemPresets).map(([key, [name]]) => [name, key]),
);

/** A system preset reads in the user's language; any other as its author typed it. */
export function presetLabel({
  scope,
  name,
}: {
  readonly scope: string;
  readonly name: string;
}): string {
  const key = scope === 'system' && KEY_BY_NAME.get(name);
  return key ? i18n.t(`analytics.explorer.systemPresets.${key}`, { defaultValue: name }) : name;
}
